import { DEMO_ORGANIZATIONS } from './organizations'

const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS

/** The record store's tables. Their fields and records are made in `database/demo/`. */
export const DEMO_TABLES = {
  orders: { id: '7ab1e000-0000-4000-8000-000000000001', name: 'Orders', organizationId: northwind.id, records: 2500 },
  customers: {
    id: '7ab1e000-0000-4000-8000-000000000002',
    name: 'Customers',
    organizationId: northwind.id,
    records: 12,
  },
  /** The choices of an order's status: every pick list is a table. */
  statuses: {
    id: '7ab1e000-0000-4000-8000-000000000003',
    name: 'Order statuses',
    organizationId: northwind.id,
    records: 3,
  },
  boats: { id: '7ab1e000-0000-4000-8000-000000000004', name: 'Boats', organizationId: harbor.id, records: 3 },
  recipes: { id: '7ab1e000-0000-4000-8000-000000000005', name: 'Recipes', organizationId: oldMill.id, records: 2 },
} as const

/** How many rows of `projects.projects` each organization has. */
export const DEMO_PROJECT_COUNTS = { northwind: 2500, harbor: 12, oldMill: 1 } as const
