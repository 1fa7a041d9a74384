/*
 * Writes two values as texts and shows how the texts differ, below a row with the times of their
 * changes. `valueText` sorts the keys, so records that differ only in the order of their keys give
 * the same text. The language `json` doesn't count as plain text, so a registered code editor is
 * used whatever the length.
 */
import { useMemo } from 'react'
import { type ChangeMoment, ChangeMomentLine } from './change-moment'
import { DiffSurface } from './diff-surface'
import type { DiffTheme } from './heavy-renderer'
import { valueText } from './value-text'

export interface StructuredRawJsonDiffProps {
  oldValue: unknown
  newValue: unknown
  oldLabel?: string
  newLabel?: string
  /** When each side was changed. */
  temporalMetadata?: { old?: ChangeMoment | undefined; new?: ChangeMoment | undefined }
  theme?: DiffTheme
}

/** Shows what differs between two stored values, such as two versions of a record. */
export function StructuredRawJsonDiff({
  oldValue,
  newValue,
  oldLabel,
  newLabel,
  temporalMetadata,
  theme,
}: StructuredRawJsonDiffProps) {
  // `valueText` gives nothing for `undefined`, but the surface needs a string. The text is kept
  // for as long as the value is the same object, so a value changed in place still shows its old
  // text.
  const oldText = useMemo(() => valueText(oldValue) ?? 'undefined', [oldValue])
  const newText = useMemo(() => valueText(newValue) ?? 'undefined', [newValue])
  // One moment is enough for the row to appear. The side without one keeps an empty cell, so the
  // other stays in its column.
  const { old: oldMoment, new: newMoment } = temporalMetadata ?? {}
  return (
    <div data-orvek-diff="structured-raw-json" className="flex h-full min-h-[400px] flex-col">
      {(oldMoment || newMoment) && (
        <div className="grid shrink-0 grid-cols-2 gap-2 border-border border-b px-2 py-1">
          <div>{oldMoment && <ChangeMomentLine moment={oldMoment} />}</div>
          <div>{newMoment && <ChangeMomentLine moment={newMoment} />}</div>
        </div>
      )}
      <div className="min-h-0 flex-1">
        <DiffSurface
          original={oldText}
          modified={newText}
          language="json"
          {...(oldLabel !== undefined && { originalLabel: oldLabel })}
          {...(newLabel !== undefined && { modifiedLabel: newLabel })}
          defaultView="split"
          theme={theme}
          showToolbar
        />
      </div>
    </div>
  )
}
