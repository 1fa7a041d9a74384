import { DEMO_APPS } from '../apps'
import { DEMO_TABLES } from '../tables'
import type { DemoApplet } from './applet'

const source = (alias: 'orders' | 'customers') => {
  const { id, organizationId } = DEMO_TABLES[alias]
  return { alias, table_id: id, organization_id: organizationId }
}

export const orderDesk: DemoApplet = {
  slug: DEMO_APPS.orderDesk.id,
  name: DEMO_APPS.orderDesk.name,
  entry: 'app.tsx',
  pages: [
    { path: '/', title: 'Orders', file: 'orders.tsx' },
    { path: '/orders/:id', title: 'Order', file: 'order.tsx', parent: '/' },
    { path: '/new', title: 'New order', file: 'new-order.tsx' },
    { path: '/to-pack', title: 'To pack', file: 'to-pack.tsx' },
    { path: '/figures', title: 'Figures', file: 'figures.tsx' },
  ],
  sources: [source('orders'), source('customers')],
  mandates: [{ alias: 'note', key: 'orders.note' }],
}
