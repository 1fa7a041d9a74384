/*
 * Builds the editing form of a block from the field definitions and the model in its controls.
 * Single values and texts are read from the model, and a change goes to `set` under the field's
 * key. Lists of rows get the whole controls instead, together with the other lists that their rows
 * can move to. No state is kept here, so the form shows whatever model it was last given.
 */
import { Select } from '@quendal/design-system/control-select'
import { Switch } from '@quendal/design-system/control-switch'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { ownValue } from '@quendal/kit/own-value'
import { Fragment } from 'react'
import {
  type ControlColumn,
  type ControlField,
  type ControlRowsField,
  rowsAt,
  shownText,
  textAt,
} from '../../editors/definition'
import type { BlockControlsModel } from '../use-block-controls'
import { CellInput } from './cell-input'
import { RowsEditor } from './rows-editor'
import { TextAreaField } from './text-area-field'

interface FieldEditorProps {
  field: ControlColumn
  value: unknown
  onCommit(value: unknown): void
}

function FieldEditor({ field, value, onCommit }: FieldEditorProps) {
  const { kind, label } = field
  if (kind === 'toggle') return <Switch checked={value === true} onCheckedChange={onCommit} aria-label={label} />
  // Kinds such as number, date and color are typed. Only a text takes the whole width of its cell.
  if (kind !== 'choice') return <CellInput field={field} value={value} onCommit={onCommit} fill={kind === 'text'} />
  const chosen = { value: shownText(value), onValueChange: onCommit, 'aria-label': label }
  // Segments are the default: a choice without a `display` gets them too, and only `select` gives
  // the dropdown.
  return field.display === 'select' ? (
    <Select {...chosen} options={field.options} />
  ) : (
    <SegmentedControl {...chosen} data={field.options} fill className="flex-1" />
  )
}

/**
 * A type guard, so that `filter` returns fields whose `moveGroup` and `maxRows` can be read.
 */
const isRows = (field: ControlField): field is ControlRowsField => field.kind === 'rows'

/** The lists of the same group that a row can go to. */
function movesOf({ model, fields, moveToList }: BlockControlsModel, from: ControlRowsField) {
  // A list without a group gets no targets. Without this check all lists that have no `moveGroup`
  // would match one another, since each holds `undefined`.
  const group = from.moveGroup ? fields.filter(isRows).filter(({ moveGroup }) => moveGroup === from.moveGroup) : []
  // With a `maxRows` of 5, a list of five rows is full and one of four isn't; without `maxRows`
  // the limit is infinite. `from` is left out by identity, so it has to come from this same
  // `fields` array.
  const targets = group
    .filter((field) => field !== from)
    .map(({ key, label, moveLabel = label, maxRows = Number.POSITIVE_INFINITY }) => ({
      key,
      label: moveLabel,
      full: rowsAt(model, key).length >= maxRows,
    }))
  return {
    targets,
    move: (index: number, target: { key: string | number }) => moveToList(from.key, index, String(target.key)),
  }
}

/** All fields of a block: its values, then its texts, then its lists. */
export function BlockInspector({ controls }: { controls: BlockControlsModel }) {
  const { model, fields, set } = controls
  const values = fields.filter((field) => field.kind !== 'rows' && field.kind !== 'textarea')
  // A single list is drawn without its heading; from two on, each shows one to tell them apart.
  const lists = fields.filter(isRows)
  return (
    <div data-block-inspector="" className="flex min-w-0 flex-col gap-4">
      {values.length > 0 && (
        <div className="grid grid-cols-[minmax(0,max-content)_minmax(0,1fr)] items-center gap-x-3 gap-y-2">
          {values.map((field) => (
            <Fragment key={field.key}>
              <span aria-hidden="true" className="text-end text-callout text-label-secondary">
                {field.label}
              </span>
              <div className="flex min-w-0">
                <FieldEditor
                  field={field}
                  value={ownValue(model, field.key)}
                  onCommit={(value) => set(field.key, value)}
                />
              </div>
            </Fragment>
          ))}
        </div>
      )}
      {fields.map(
        (field) =>
          field.kind === 'textarea' && (
            <TextAreaField
              key={field.key}
              fieldKey={field.key}
              label={field.label}
              value={textAt(model, field.key)}
              onCommit={(value) => set(field.key, value)}
            />
          ),
      )}
      {lists.map((field) => (
        <RowsEditor
          key={field.key}
          controls={controls}
          field={field}
          showsHeading={lists.length > 1}
          moves={movesOf(controls, field)}
        />
      ))}
    </div>
  )
}
