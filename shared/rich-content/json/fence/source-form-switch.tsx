/*
 * Draws one small button for each form that JSON can be copied in and hands the chosen form to
 * `onChoose`; it changes no text itself. While it is disabled, the tooltips give the reason
 * instead of the hint.
 */
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { JSON_COPY_FORMS, type JsonForm } from '../../source/json-text/format'
import { FORM_GLYPHS } from './block-menu'

interface JsonSourceFormSwitchProps {
  current: JsonForm | undefined
  disabled: boolean
  onChoose(form: JsonForm): void
}

/** Writes the text of a block in another form. */
export const JsonSourceFormSwitch = ({ current, disabled, onChoose }: JsonSourceFormSwitchProps) => (
  <SegmentedControl
    aria-label="Source format"
    value={current ?? ''}
    onValueChange={(form) => onChoose(form as JsonForm)}
    data={JSON_COPY_FORMS.map(({ form, label, hint }) => {
      const Glyph = FORM_GLYPHS[form]
      // The label "Compact JSON" with the hint "On one line" would read "Compact: on one line".
      const words = `${label.replace(' JSON', '')}: ${hint.toLowerCase()}`
      return {
        value: form,
        label: <Glyph className="size-3" />,
        ariaLabel: label,
        title: disabled ? 'Available when the JSON is valid' : words,
        disabled,
      }
    })}
  />
)
