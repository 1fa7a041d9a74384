import { Kind } from '@quendal/applets/kit/embeds/kind'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { AppletPartBoundary } from '@quendal/applets/kit/frame/part-boundary'
import { useRows } from '@quendal/applets/kit/rows/use-rows'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { ArchivedSection } from '@quendal/design-system/archived-section'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Frames of applets'

function Broken({ message }: { message: string }): never {
  throw new Error(message)
}

const Rows = () => <p>{useRows('orders').total} orders</p>

function Waiting() {
  const [host] = useState(() => {
    const slow = pretendHost({ tables: { orders: [{ name: 'Tea' }] } })
    slow.data.port.list = () => new Promise(() => {})
    return slow
  })
  return (
    <AppletFrame host={host.channel}>
      <Rows />
    </AppletFrame>
  )
}

function Archived({ count }: { count: number }) {
  const [isOpen, setIsOpen] = useState(count > 1)
  return (
    <ArchivedSection count={count} open={isOpen} onOpenChange={setIsOpen} label="Archived orders">
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows never move.
        <p key={index} className="px-1.5 py-1">
          Order {10_001 + index}
        </p>
      ))}
    </ArchivedSection>
  )
}

export default function AppletFrames() {
  const [{ channel }] = useState(pretendHost)
  const [round, setRound] = useState(0)
  return (
    <>
      <Example title="Until the first rows are there" note="After five seconds the applet shows itself in any case.">
        <div className="w-full">
          <Waiting key={round} />
        </div>
        <button type="button" className="underline" onClick={() => setRound(round + 1)}>
          Once more
        </button>
      </Example>
      <Example title="A part that stopped" className="grid">
        {['The table has no column "due_on".', LONG_NAME].map((message) => (
          <AppletPartBoundary key={message} channel={channel} where="kit page">
            <Broken message={message} />
          </AppletPartBoundary>
        ))}
      </Example>
      <Example title="What the page around cannot draw">
        <AppletFrame host={channel}>
          <Kind record="" table="orders" />
          <Kind record="1" table="orders" />
          <Kind kind="quiz" value={{}} />
        </AppletFrame>
      </Example>
      <Example title="Archived rows" className="grid" note="None, one and three.">
        {[0, 1, 3].map((count) => (
          <Archived key={count} count={count} />
        ))}
      </Example>
    </>
  )
}
