import { KindInstanceRender } from '@quendal/rich-content/blocks/app-bindings/values'
import type { RenderBlockRenderers } from './renderers'

interface DrawnKindProps extends Pick<RenderBlockRenderers, 'renderKind'> {
  kind: string
  value: unknown
}

export const DrawnKind = ({ kind, value, renderKind }: DrawnKindProps) =>
  renderKind ? (
    renderKind(kind, value)
  ) : (
    <KindInstanceRender {...{ kind, value }} showRoutingNote={false} variant="bare" />
  )
