import type { AppletPage } from '@quendal/applets/contract'
import { Applet, DataPage } from '@quendal/applets/kit/embeds/embedded'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { Link } from '@quendal/applets/kit/pages/link'
import { Pages, type PagesProps } from '@quendal/applets/kit/pages/pages'
import { usePage } from '@quendal/applets/kit/pages/use-page'
import { WritingBox } from '@quendal/applets/kit/writing-box/writing-box'
import { useState } from 'react'
import { Example } from '../../example'
import { orderDesk } from './order-desk'

export const title = 'Pages of applets'

const PAGES: readonly AppletPage[] = [
  { path: '/', title: 'Orders', file: 'orders.tsx' },
  { path: '/orders/:id', title: '', file: 'order.tsx', parent: '/' },
  { path: '/new-order', title: '', file: 'new-order.tsx' },
  { path: '/figures', title: '', file: 'figures.tsx' },
  { path: '/broken', title: 'A page that stops', file: 'broken.tsx' },
]

const Orders = () => (
  <ul className="list-disc ps-5">
    {['10001', '10002'].map((id) => (
      <li key={id}>
        <Link to={`/orders/${id}`} className="underline">
          Order {id}
        </Link>
      </li>
    ))}
  </ul>
)

function Order() {
  const { params } = usePage()
  const [note, setNote] = useState('')
  return (
    <div key={params.id} className="flex max-w-prose flex-col gap-2">
      Order {params.id}
      <WritingBox label="Note" value={note} onValueChange={setNote} />
    </div>
  )
}

function Broken(): never {
  throw new Error('The table has no column "due_on".')
}

const COMPONENTS = { 'orders.tsx': Orders, 'order.tsx': Order, 'new-order.tsx': Order, 'broken.tsx': Broken }

function Desk({ layout }: Pick<PagesProps, 'layout'>) {
  const [host] = useState(() => orderDesk({ pages: PAGES }))
  return (
    <div className="w-full rounded-group border p-4">
      <AppletFrame host={host.channel}>
        <Pages layout={layout} components={COMPONENTS} />
      </AppletFrame>
    </div>
  )
}

export default function AppletPages() {
  const [host] = useState(orderDesk)
  return (
    <>
      {(['tabs', 'menu', 'sidebar'] as const).map((layout) => (
        <Example key={layout} title={layout} note="Open an order, and write a note to it.">
          <Desk layout={layout} />
        </Example>
      ))}
      <Example title="What the page around cannot show" className="grid">
        <AppletFrame host={host.channel}>
          <Applet id="stock" />
          <DataPage id="people" />
        </AppletFrame>
      </Example>
    </>
  )
}
