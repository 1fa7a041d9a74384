import { TableWindow } from '@quendal/data-table/table/panels/table-window'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { useId } from 'react'

interface JsonValueWindowProps {
  value: object
  /** Another one brings the open window to the front. */
  openRequest: number
  onClose(): void
}

const TITLE = 'JSON value'

/** The whole of a value that a cell shows in short. */
export function JsonValueWindow({ value, openRequest, onClose }: JsonValueWindowProps) {
  const { WindowPanel, JsonViewer } = useOrvekDataTableHost()
  const id = useId()
  const body = JsonViewer ? (
    <JsonViewer data={value} />
  ) : (
    <pre className="wrap-anywhere whitespace-pre-wrap font-mono text-footnote">{JSON.stringify(value, null, 2)}</pre>
  )
  if (WindowPanel) {
    return (
      <WindowPanel id={id} title={TITLE} openRequest={openRequest} onClose={onClose}>
        {body}
      </WindowPanel>
    )
  }
  return (
    <TableWindow title={TITLE} onClose={onClose}>
      {body}
    </TableWindow>
  )
}
