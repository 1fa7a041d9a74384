/*
 * Draws the parts that a host can replace. Each slot reads the host anew when it draws, and the
 * shared hook also follows the host's revision. Without a part from the host, the gate gives way
 * to its children, the error menu to nothing, and the other two to the stock components.
 */
import { NonEditableContextMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import type { ReactNode } from 'react'
import { jsonViewerHost, jsonViewerRevision } from './host'

type Bag = Readonly<Record<string, unknown>> & { children?: ReactNode }

function useJsonViewerHost() {
  jsonViewerRevision.useRevision()
  return jsonViewerHost()
}

export function KindDataGateSlot(props: Bag) {
  const { KindDataGate } = useJsonViewerHost()
  return KindDataGate ? <KindDataGate {...props} /> : props.children
}

export function JsonErrorMenuSlot({ error, state }: { error: unknown; state?: string }) {
  const { ErrorMenu } = useJsonViewerHost()
  // An undefined state is left out altogether, so the host's menu gets no such prop.
  return ErrorMenu && <ErrorMenu error={error} {...(state !== undefined && { state })} />
}

export function StructuredValueSlot({ value }: { value: unknown }) {
  // Renamed, because the stock component of the same name is imported above as the fallback.
  const { StructuredValueView: OfHost } = useJsonViewerHost()
  return OfHost ? <OfHost value={value} /> : <StructuredValueView value={value} />
}

export function JsonContextMenuSlot(props: Bag) {
  const { ContextMenu } = useJsonViewerHost()
  return ContextMenu ? <ContextMenu {...props} /> : <NonEditableContextMenu {...props} />
}
