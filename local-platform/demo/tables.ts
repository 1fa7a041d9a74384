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
    records: 4,
  },
  enquiries: {
    id: '7ab1e000-0000-4000-8000-000000000011',
    name: 'Enquiries',
    organizationId: northwind.id,
    records: 34,
  },
  deliveries: {
    id: '7ab1e000-0000-4000-8000-000000000012',
    name: 'Deliveries',
    organizationId: northwind.id,
    records: 52,
  },
  returns: { id: '7ab1e000-0000-4000-8000-000000000013', name: 'Returns', organizationId: northwind.id, records: 9 },
  tastings: { id: '7ab1e000-0000-4000-8000-000000000014', name: 'Tastings', organizationId: northwind.id, records: 16 },
  boats: { id: '7ab1e000-0000-4000-8000-000000000004', name: 'Boats', organizationId: harbor.id, records: 3 },
  clients: { id: '7ab1e000-0000-4000-8000-000000000021', name: 'Clients', organizationId: harbor.id, records: 3 },
  invoices: { id: '7ab1e000-0000-4000-8000-000000000022', name: 'Invoices', organizationId: harbor.id, records: 12 },
  /** In yen. */
  sailOrders: {
    id: '7ab1e000-0000-4000-8000-000000000023',
    name: 'Sail orders',
    organizationId: harbor.id,
    records: 4,
  },
  repairs: { id: '7ab1e000-0000-4000-8000-000000000024', name: 'Repairs', organizationId: harbor.id, records: 9 },
  bookings: { id: '7ab1e000-0000-4000-8000-000000000025', name: 'Bookings', organizationId: harbor.id, records: 9 },
  /** Its rows are shown as the kind "contact". */
  crew: { id: '7ab1e000-0000-4000-8000-000000000026', name: 'Yard crew', organizationId: harbor.id, records: 4 },
  recipes: { id: '7ab1e000-0000-4000-8000-000000000005', name: 'Recipes', organizationId: oldMill.id, records: 2 },
} as const

/** How many rows of `projects.projects` each organization has. */
export const DEMO_PROJECT_COUNTS = { northwind: 2500, harbor: 12, oldMill: 1 } as const
