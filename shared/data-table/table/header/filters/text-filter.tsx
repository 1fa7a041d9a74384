import type { ColumnFilter, TextFilterMode } from '@quendal/data-table/rules/filters/column-filter'
import { Button } from '@quendal/design-system/control-button'
import { Field } from '@quendal/design-system/fields/field'
import { XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { EditorSection, ToggleRow } from './editor-parts'
import type { FilterEditorProps } from './editor-props'

const MODES: readonly { readonly mode: TextFilterMode; readonly label: string; readonly isNull?: boolean }[] = [
  { mode: 'contains', label: 'Contains' },
  { mode: 'empty', label: '(empty)' },
  { mode: 'not_empty', label: '(not empty)' },
  { mode: 'null', label: '(null)', isNull: true },
  { mode: 'not_null', label: '(not null)', isNull: true },
]

const containing = (value: string): ColumnFilter | undefined => (value ? { kind: 'text', value } : undefined)

const textModeOf = (filter: ColumnFilter | undefined): TextFilterMode | undefined =>
  filter === undefined ? 'contains' : filter.kind === 'text' ? (filter.mode ?? 'contains') : undefined

interface ModeButtonsProps extends Pick<FilterEditorProps, 'value' | 'onChange' | 'allowNullModes'> {
  /** The states alone. */
  onlyStates?: boolean
  'aria-label': string
}

export function TextModeButtons({ value, onChange, allowNullModes, onlyStates, ...props }: ModeButtonsProps) {
  const present = textModeOf(value)
  const text = value?.kind === 'text' ? value.value : ''
  const offered = MODES.filter(
    ({ mode, isNull }) => (allowNullModes || !isNull) && !(onlyStates && mode === 'contains'),
  )
  return (
    <ToggleRow {...props}>
      {offered.map(({ mode, label }) => (
        <Button
          key={mode}
          size="sm"
          variant="quiet"
          pressed={present === mode}
          onClick={() => onChange(mode === 'contains' ? containing(text) : { kind: 'text', value: '', mode })}
        >
          {label}
        </Button>
      ))}
    </ToggleRow>
  )
}

export function TextFilterEditor({ value, onChange, allowNullModes, onSubmit }: FilterEditorProps) {
  const isTyped = textModeOf(value) === 'contains'
  const text = value?.kind === 'text' && isTyped ? value.value : ''
  return (
    <EditorSection heading="Filter">
      <TextModeButtons value={value} onChange={onChange} allowNullModes={allowNullModes} aria-label="How to match" />
      {(isTyped || value?.kind !== 'text') && (
        <Field
          width="full"
          data-orvek-filter-autofocus=""
          aria-label="Contains"
          placeholder="Contains…"
          value={text}
          onChange={({ target }) => onChange(containing(target.value))}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || isImeKey(event)) return
            event.preventDefault()
            if (!event.repeat) onSubmit?.()
          }}
          end={
            text && (
              <Button
                variant="quiet"
                size="xs"
                icon={<XGlyph />}
                aria-label="Clear filter text"
                onClick={() => onChange(undefined)}
              />
            )
          }
        />
      )}
    </EditorSection>
  )
}
