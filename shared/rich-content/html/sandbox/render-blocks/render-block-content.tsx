import { hookIdentityKey } from '@quendal/rich-content/contexts/hook-identity'
import { memo, useEffect } from 'react'
import { awaitHostLoader, useHostLoaderSettled } from '../../../host/loader'
import { useHostCapability } from '../../../host/store'
import { AppletHole } from './applet-hole'
import { DrawnKind } from './drawn-kind'
import { Drawn, Loading, type TellState, Unsupported } from './hole-outcome'
import { RecordHole } from './record-hole'
import type { RenderBlockRenderers } from './renderers'
import type { RenderBlockRequest } from './requests'
import { RunHole } from './run-hole'

interface RenderBlockContentProps {
  request: RenderBlockRequest
  onState: TellState
}

const NO_RENDERERS: RenderBlockRenderers = {}

/** Draws what a framed page asked for with the means of the embedding, and tells how it went. */
export const RenderBlockContent = memo(function RenderBlockContent({ request, onState }: RenderBlockContentProps) {
  const renderers = useHostCapability('renderBlockRenderers') ?? NO_RENDERERS
  const isHostSettled = useHostLoaderSettled()
  useEffect(() => void awaitHostLoader(), [])
  if (!isHostSettled) return <Loading />

  const { renderKind, renderDataPage, renderSpacePage, useRunView, renderRun, readSourceState } = renderers
  switch (request.type) {
    case 'kind':
      if ('address' in request) return <RecordHole {...{ renderers, onState }} address={request.address} />
      return (
        <Drawn onState={onState}>
          <DrawnKind kind={request.kind} value={request.value} renderKind={renderKind} />
        </Drawn>
      )
    case 'applet':
      return <AppletHole {...{ renderers, onState }} id={request.id} />
    case 'data_page':
      if (!renderDataPage) return <Unsupported onState={onState} what="page" />
      return <Drawn onState={onState}>{renderDataPage(request.id, undefined)}</Drawn>
    case 'space_page':
      if (!renderSpacePage) return <Unsupported onState={onState} what="Space page" />
      return <Drawn onState={onState}>{renderSpacePage(request.id)}</Drawn>
    case 'run':
      if (!useRunView || !renderRun) return <Unsupported onState={onState} what="live run" />
      return (
        <RunHole
          key={hookIdentityKey([useRunView])}
          {...{ useRunView, renderRun, readSourceState, onState }}
          id={request.id}
        />
      )
  }
})
