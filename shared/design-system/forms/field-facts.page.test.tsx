/*
 * Checks that what a labeled field knows, namely that it is required and has an error, reaches the
 * control inside it in the form assistive technology reads. Each kind of control is rendered in
 * turn in the same field, found by its role, and asked for its required state, invalid state and
 * description. The first test covers controls that are not text boxes, the second those that are.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { Input } from '@quendal/design-system/control-input'
import { Switch as ControlSwitch } from '@quendal/design-system/control-switch'
import { Textarea } from '@quendal/design-system/control-textarea'
import { CreatablePicker } from '@quendal/design-system/creatable-picker'
import { DateField } from '@quendal/design-system/date-field'
import { Field } from '@quendal/design-system/fields/field'
import { Input as ClassicInput } from '@quendal/design-system/fields/input'
import { LabeledField } from '@quendal/design-system/labeled-field'
import { named } from '@quendal/design-system/layers/testing/hands'
import { RadioList } from '@quendal/design-system/radio-group'
import { Switch } from '@quendal/design-system/switch'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

test('a box, a switch, a group and a picker are heard with what their field says of them', async () => {
  const nothing = () => {}
  const controls = [
    ['checkbox', <Checkbox key="checkbox" id="name" />],
    ['switch', <Switch key="switch" id="name" />],
    ['switch', <ControlSwitch key="control-switch" id="name" />],
    ['radiogroup', <RadioList key="radios" id="name" options={[{ value: 'a', label: 'A' }]} />],
    ['combobox', <CreatablePicker key="picker" id="name" noun="name" options={[]} value="" onSelect={nothing} />],
  ] as const
  // Every control uses the id the label points to, so each one is unmounted before the next; two
  // at once would share an id and could both answer to one role.
  for (const [role, control] of controls) {
    const { unmount } = await render(
      <LabeledField label="Name" htmlFor="name" required error="Too short">
        {control}
      </LabeledField>,
    )
    const element = page.getByRole(role)
    // The ARIA attributes are read directly, since these roles need not sit on a native input
    // whose own required and validity states would serve.
    await expect.element(element).toHaveAttribute('aria-required', 'true')
    await expect.element(element).toHaveAttribute('aria-invalid', 'true')
    await expect.element(element).toHaveAccessibleDescription('Too short')
    await unmount()
  }
})

test('a control is heard with all that its field says of it', async () => {
  const controls = [
    <Input key="input" id="name" />,
    <ClassicInput key="classic" id="name" />,
    <Field key="field" id="name" />,
    <Textarea key="textarea" id="name" />,
    <DateField key="date" id="name" />,
  ]
  for (const control of controls) {
    const { unmount } = await render(
      <LabeledField label="Name" htmlFor="name" required error="Too short">
        {control}
        <Input aria-label="Other" />
      </LabeledField>,
    )
    // The second input is a textbox as well, so the role alone would match two elements; the
    // control under test comes first.
    const input = page.getByRole('textbox').first()
    await expect.element(input).toBeRequired()
    await expect.element(input).toBeInvalid()
    await expect.element(input).toHaveAccessibleDescription('Too short')
    // This input has no id matching the label's htmlFor. It must stay valid, or one field's error
    // would be heard on every control placed inside it.
    await expect.element(named('textbox', 'Other')).toBeValid()
    await unmount()
  }
})
