/*
 * Draws the row of one record that a directive updates or deletes. While an update is open, the
 * record's present values come from the host's reader; once it is applied, the values kept in the
 * phase take their place. Comparing them with the item gives the changes listed under the name,
 * and the row reports upwards whether there are none.
 */
import { useEffect } from 'react'
import type { ItemPlace } from './card-words'
import { FieldChangeList } from './field-change-list'
import { changesNothing, fieldChanges } from './field-changes'
import { useDirectives } from './host'
import { fromHost, HostPart } from './host-calls'
import { useRecordValues } from './record-values'
import type { CardPhase } from './use-directive-apply'

interface DirectiveTargetRowProps extends ItemPlace {
  id: string
  phase: CardPhase
  /** Whether the record holds already what the item would set. */
  onUnchanged(index: number, isUnchanged: boolean): void
}

/** An item that changes a record, or deletes it. */
export function DirectiveTargetRow({ item, index, words, directive, id, phase, onUnchanged }: DirectiveTargetRowProps) {
  const { noun, directiveClass } = directive
  const { readRecord, renderRecord, renderCopy, valueLabel } = useDirectives()
  const isUpdate = directiveClass === 'update'
  // Without a target the hook stays idle, so deletions and cards that are pending or applied ask
  // for no reading here. The hook itself must still be called on every render.
  const current = useRecordValues(readRecord, isUpdate && phase.at === 'open' ? { noun, id } : undefined)
  // After applying, a live reading could already hold the new values and hide the difference.
  const before = phase.at === 'applied' ? phase.before?.[index] : current.values
  const changes = isUpdate
    ? fieldChanges(item, {
        before,
        titleColumn: words.titleColumn,
        ...(valueLabel && {
          valueLabel: (field, value) => fromHost('valueLabel', valueLabel, { noun, field, value }),
        }),
      })
    : []

  // Only a finished reading counts: while values are loading or unavailable, an empty list of
  // changes would prove nothing.
  const isUnchanged = isUpdate && phase.at === 'open' && current.status === 'ready' && changesNothing(changes)
  // Reported from an effect, as a parent's state must not change during this render. A callback
  // with a new identity makes the report run again.
  useEffect(() => onUnchanged(index, isUnchanged), [onUnchanged, index, isUnchanged])

  const fallback = words.noun || 'Record'
  return (
    <li className="flex min-w-0 flex-col gap-0.5" data-directive-target={id}>
      <span className="flex min-h-7 min-w-0 items-center gap-1">
        <span className="wrap-anywhere min-w-0 flex-1">
          <HostPart
            name="renderRecord"
            draw={renderRecord}
            props={{ noun, id, context: 'row' as const, fallback }}
            fallback={fallback}
          />
        </span>
        <HostPart
          name="renderCopy"
          draw={renderCopy}
          props={{ label: `this ${words.noun.toLowerCase()}`, value: item, size: 'xs' as const, record: { noun, id } }}
        />
      </span>
      {isUpdate && <FieldChangeList changes={changes} />}
    </li>
  )
}
