export type AppKind = 'company' | 'workspace' | 'portal' | 'applet' | 'page'

/** What the app's start page does, besides showing the app. */
export type StartPage = 'plain' | 'frames' | 'permission' | 'refused' | 'rewrites' | 'slow'

interface DemoApp {
  readonly id: string
  readonly name: string
  /** The first three kinds live on their company's host and anybody may read their answer. */
  readonly kind: AppKind
  /** A key of `DEMO_ORGANIZATIONS`. */
  readonly organization: string
  readonly startPage: StartPage
  /** A file under `/icons/`; without one the company's mark stands in. */
  readonly icon?: string
  readonly chat?: boolean
  readonly draft?: boolean
  /** The key under which it is suggested. */
  readonly suggestion?: string
  /** The section of the list in which each person has it, by the keys of `DEMO_PEOPLE`. */
  readonly people: Readonly<Record<string, 'yours' | 'shared' | 'company' | 'suggested'>>
}

const northwindApplet = { kind: 'applet', organization: 'northwind', startPage: 'plain' } as const

export const DEMO_APPS = {
  orderDesk: {
    ...northwindApplet,
    id: 'order-desk',
    name: 'Order Desk',
    icon: 'parcel.png',
    chat: true,
    people: { ada: 'yours', ben: 'shared' },
  },
  fieldNotes: {
    ...northwindApplet,
    id: 'field-notes',
    name: 'Field Notes',
    icon: 'notes.svg',
    people: { ada: 'yours' },
  },
  shiftPlanner: {
    ...northwindApplet,
    id: 'shift-planner',
    name: 'Shift Planner',
    icon: 'calendar.webp',
    people: { ben: 'yours' },
  },
  salesBoard: {
    ...northwindApplet,
    id: 'sales-board',
    name: 'Sales Board',
    kind: 'page',
    startPage: 'frames',
    icon: 'chart.webp',
    people: { ada: 'shared' },
  },
  stockScanner: {
    ...northwindApplet,
    id: 'stock-scanner',
    name: 'Stock Scanner',
    startPage: 'permission',
    icon: 'scanner.png',
    people: { ada: 'shared' },
  },
  payroll: {
    ...northwindApplet,
    id: 'payroll',
    name: 'Payroll',
    startPage: 'refused',
    icon: 'broken.png',
    people: { ada: 'shared' },
  },
  handbook: {
    ...northwindApplet,
    id: 'handbook',
    name: 'Handbook',
    startPage: 'rewrites',
    icon: 'book.png',
    people: { ada: 'shared' },
  },
  yearlyReport: {
    ...northwindApplet,
    id: 'yearly-report',
    name: 'Yearly Report',
    kind: 'page',
    startPage: 'slow',
    icon: 'report.svg',
    draft: true,
    people: { ada: 'yours' },
  },
  northwindHome: {
    ...northwindApplet,
    id: 'northwind-home',
    name: 'Northwind Home',
    kind: 'company',
    chat: true,
    people: { ada: 'company' },
  },
  northwindTeam: {
    ...northwindApplet,
    id: 'northwind-team',
    name: 'Northwind Team',
    kind: 'workspace',
    icon: 'people.png',
    people: { ada: 'company' },
  },
  harborPortal: {
    id: 'harbor-portal',
    name: 'Harbor Portal',
    kind: 'portal',
    organization: 'harbor',
    startPage: 'plain',
    icon: 'boat.png',
    people: { ada: 'company' },
  },
  harborTeam: {
    id: 'harbor-team',
    name: 'Harbor Team',
    kind: 'workspace',
    organization: 'harbor',
    startPage: 'plain',
    suggestion: 'workspace:harbor',
    people: { ada: 'suggested' },
  },
  expenses: {
    ...northwindApplet,
    id: 'expenses',
    name: 'Expenses',
    icon: 'receipt.png',
    suggestion: 'applet:e8be0000-0000-4000-8000-000000000001',
    people: { ada: 'suggested' },
  },
} as const satisfies Record<string, DemoApp>

export const DEMO_STARTER = {
  key: 'starter:checklist',
  name: 'Checklist',
  applet: 'checklist',
  icon: 'check.png',
} as const
