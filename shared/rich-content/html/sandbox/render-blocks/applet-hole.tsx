import { messageOf } from '@quendal/kit/message-of'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useEffect, useState } from 'react'
import { Drawn, Loading, NotDrawn, type TellState, Unsupported } from './hole-outcome'
import type { RenderBlockRenderers } from './renderers'

type Arrival = { readonly channel: unknown } | { readonly refusal: string }

const isPromise = (value: unknown): value is Promise<unknown> => typeof fieldOf(value, 'then') === 'function'

function refusalOf(thrown: unknown): string {
  const message = fieldOf(thrown, 'message')
  return typeof message === 'string' ? message : messageOf(thrown)
}

/** An applet asks for its channel once; another request brings another component. */
export function AppletHole({
  id,
  renderers,
  onState,
}: {
  id: string
  renderers: RenderBlockRenderers
  onState: TellState
}) {
  const { appletChannel, renderApplet } = renderers
  const [asked] = useState(() => {
    const channel = renderApplet && appletChannel?.(id)
    // Else the page would report it as unhandled before this component has been placed.
    if (isPromise(channel)) channel.then(undefined, () => {})
    return channel
  })
  const [late, setLate] = useState<Arrival>()
  useEffect(() => {
    if (!isPromise(asked)) return
    let isPlaced = true
    const land = (arrival: Arrival) => {
      if (isPlaced) setLate(arrival)
    }
    asked.then(
      (channel) => land(channel == null ? { refusal: `App ${id} did not answer.` } : { channel }),
      (thrown: unknown) => land({ refusal: refusalOf(thrown) }),
    )
    return () => {
      isPlaced = false
    }
  }, [asked, id])

  if (!renderApplet || asked == null) return <Unsupported onState={onState} what="app" />
  const arrival = isPromise(asked) ? late : { channel: asked }
  if (!arrival) return <Loading />
  if ('refusal' in arrival) return <NotDrawn onState={onState} sentence={arrival.refusal} />
  return <Drawn onState={onState}>{renderApplet(arrival.channel)}</Drawn>
}
