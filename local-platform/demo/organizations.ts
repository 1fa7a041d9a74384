interface DemoOrganization {
  readonly id: string
  readonly name: string
  /** Also the first label of the company's host. */
  readonly slug: string
  readonly abbreviation: string
  readonly color: string
  readonly archived: boolean
  /** Roles, by the keys of `DEMO_PEOPLE`. */
  readonly members: Readonly<Record<string, 'owner' | 'member'>>
}

export const DEMO_ORGANIZATIONS = {
  northwind: {
    id: 'c0de0000-0000-4000-8000-000000000001',
    name: 'Northwind Traders',
    slug: 'northwind',
    abbreviation: 'NW',
    color: '#2563eb',
    archived: false,
    members: { ada: 'owner', ben: 'member' },
  },
  harbor: {
    id: 'c0de0000-0000-4000-8000-000000000002',
    name: 'Harbor & Pine',
    slug: 'harbor',
    abbreviation: 'HP',
    color: '#0f766e',
    archived: false,
    members: { ada: 'member' },
  },
  oldMill: {
    id: 'c0de0000-0000-4000-8000-000000000003',
    name: 'Old Mill Bakery',
    slug: 'old-mill',
    abbreviation: 'OM',
    color: '#b45309',
    archived: true,
    members: { ada: 'owner' },
  },
} as const satisfies Record<string, DemoOrganization>
