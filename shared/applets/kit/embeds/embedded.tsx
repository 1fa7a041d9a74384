import { unwrapResult } from '@quendal/data/query'
import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useFrame } from '../frame/context'
import { frameKey } from '../frame/keys'
import { errorOfQuery } from '../frame/queries'
import { StandIn } from './stand-in'

interface EmbeddedProps {
  readonly id: string
}

/** Reads what is to be shown once for all places that show it. */
function useEmbedded<Read>(kind: string, id: string, read: () => Promise<Read>) {
  const { channel, queryClient } = useFrame()
  const { data, error } = useQuery(
    {
      queryKey: [...frameKey(channel), kind, id],
      queryFn: read,
      staleTime: Number.POSITIVE_INFINITY,
      retry: false,
    },
    queryClient,
  )
  return { data, error: error && errorOfQuery(error) }
}

const Loading = ({ id }: EmbeddedProps) => <div data-applet-loading={id} aria-busy="true" />

/** An applet inside this one. */
export function Applet({ id }: EmbeddedProps): ReactNode {
  const { channel, renderApplet } = useFrame()
  const { data, error } = useEmbedded('child', id, () => channel.child(id))
  if (error) return <StandIn what="applet-error">{error.message}</StandIn>
  if (!data) return <Loading id={id} />
  const child = channel.forHost(data.hostId)
  return (child && renderApplet?.(child)) ?? <StandIn what="applet">Applet {id} needs mountApplet to render</StandIn>
}

/** Refusals after which the page's renderer is asked all the same, since it may have the definition itself. */
const WITHOUT_DEFINITION = ['not_supported']

/** A page that is built from a table. */
export function DataPage({ id }: EmbeddedProps): ReactNode {
  const { channel, renderDataPage } = useFrame()
  const { data, error } = useEmbedded('data-page', id, async () => ({
    definition: unwrapResult(await channel.pages.definition(id)),
  }))
  if (error) {
    const drawn = WITHOUT_DEFINITION.includes(error.code) && renderDataPage?.(id, null)
    return drawn || <StandIn what="data-page-error">{error.message}</StandIn>
  }
  if (!data) return <Loading id={id} />
  return (
    renderDataPage?.(id, data.definition) ?? <StandIn what="data-page">Page {id} needs a host page renderer</StandIn>
  )
}
