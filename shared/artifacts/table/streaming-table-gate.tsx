import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { useEffect, useMemo, useState } from 'react'
import { UnreadText } from '../unread-text'
import { readTableText, withTableChanged } from './read/json-table'
import { createTableReader } from './read/table-reader'
import { TableArrivingPlaceholder } from './table-arriving'
import { TableArtifactView } from './view'
import type { TableViewProps } from './view/use-table-model'

/** The code that draws the markdown in cells. */
const cellCode = /* @__PURE__ */ createDeferredLoader(async () => {
  const { preloadMarkdownCore } = await import('@quendal/rich-content/rich-content/inline-markdown')
  await preloadMarkdownCore()
  return true
})

interface StreamingTableGateProps extends TableViewProps {
  metadata?: Readonly<Record<string, unknown>>
}

/**
 * While a table arrives, shows only its whole rows, and waits for the code of the cells, so that no row is drawn twice.
 */
export function StreamingTableGate({
  metadata,
  content: written,
  onContentChange,
  ...others
}: StreamingTableGateProps) {
  const { title, content } = useMemo(() => readTableText(written), [written])
  const write = onContentChange && ((changed: string) => onContentChange(withTableChanged(written, changed)))
  const saveAsTable = title ? { title, ...others.saveAsTable } : others.saveAsTable
  const props = { ...others, content, onContentChange: write, saveAsTable }
  const { isStreamActive = false, className } = props
  const [read] = useState(createTableReader)
  const table = useMemo(() => read(content), [read, content])
  const [startedStreaming] = useState(isStreamActive)
  const [hasCellCode, setHasCellCode] = useState(() => cellCode.current() !== null)
  useEffect(() => {
    if (!startedStreaming || hasCellCode) return
    let isGone = false
    // Without its code the cells' text is shown as it is written.
    const settle = () => isGone || setHasCellCode(true)
    cellCode.load().then(settle, settle)
    return () => {
      isGone = true
    }
  }, [startedStreaming, hasCellCode])

  const isComplete = metadata?.isComplete === true
  const isArriving = isStreamActive && !isComplete
  const count = table?.rows.length ?? 0
  const whole = isFiniteNumber(metadata?.completeRowCount) ? metadata.completeRowCount : count - 1
  const drawnRows = isArriving ? Math.max(0, Math.min(count, whole)) : count
  if (isArriving && (drawnRows === 0 || (startedStreaming && !hasCellCode))) {
    return <TableArrivingPlaceholder className={className} />
  }
  if (!table) return <UnreadText canvasType="table" raw={content} />
  return (
    <>
      {title && (
        <p dir="auto" className="wrap-anywhere font-semibold">
          {title}
        </p>
      )}
      <TableArtifactView {...props} isComplete={isComplete} parsedTable={table} drawnRows={drawnRows} />
    </>
  )
}
