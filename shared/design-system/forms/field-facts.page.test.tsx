import { Input } from '@quendal/design-system/control-input'
import { Textarea } from '@quendal/design-system/control-textarea'
import { DateField } from '@quendal/design-system/date-field'
import { Field } from '@quendal/design-system/fields/field'
import { Input as ClassicInput } from '@quendal/design-system/fields/input'
import { LabeledField } from '@quendal/design-system/labeled-field'
import { named } from '@quendal/design-system/layers/testing/hands'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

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
    const input = page.getByRole('textbox').first()
    await expect.element(input).toBeRequired()
    await expect.element(input).toBeInvalid()
    await expect.element(input).toHaveAccessibleDescription('Too short')
    await expect.element(named('textbox', 'Other')).toBeValid()
    await unmount()
  }
})
