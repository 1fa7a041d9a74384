export interface DemoPerson {
  readonly id: string
  readonly name: string
  readonly email: string
  readonly password: string
}

export const DEMO_PEOPLE = {
  /** Belongs to every organization and has apps of every kind. */
  ada: {
    id: 'a0da0000-0000-4000-8000-000000000001',
    name: 'Ada Lindqvist',
    email: 'ada@northwind.example',
    password: 'ada-demo-password',
  },
  /** Belongs to Northwind alone. Shares Order Desk with Ada and has one app of his own. */
  ben: {
    id: 'a0da0000-0000-4000-8000-000000000002',
    name: 'Ben Okafor',
    email: 'ben@northwind.example',
    password: 'ben-demo-password',
  },
  /** Has no organization and no app, so she is offered a starter. */
  cleo: {
    id: 'a0da0000-0000-4000-8000-000000000003',
    name: 'Cleo Marchetti',
    email: 'cleo@mail.example',
    password: 'cleo-demo-password',
  },
} as const satisfies Record<string, DemoPerson>
