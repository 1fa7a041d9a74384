/*
 * Mounts the field in a parent that keeps its value, works it with real clicks and keys in a
 * browser, and checks both the screen and the value handed up. The parent copies its state into a
 * variable of the module at each render, and the assertions read that. The first tests are about
 * what each kind of input makes of its text, the later ones about when the JSON editor gives way
 * to a form, and where the keyboard and the page stand then.
 */
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { StructuredValueField } from '.'

/**
 * What the parent held at its latest render, which is the start value until something changes.
 */
let value: unknown

function Field({ schema, start }: { schema: unknown; start: unknown }) {
  const [now, setNow] = useState(start)
  value = now
  return <StructuredValueField schema={schema} value={now} onChange={setNow} />
}

/**
 * Nothing is said about the type of free, so it is edited as JSON. The const of __kind is not
 * typed by anybody but written along with a change.
 */
const PLACE = {
  properties: {
    __kind: { const: 'place' },
    cities: { type: 'array', items: { type: 'string' } },
    price: { type: 'number' },
    open: { type: 'boolean' },
    size: { enum: ['small', 'large'] },
    free: {},
  },
}

/**
 * Braces name keys here: {Control>}a{/Control} selects all, so that the text replaces what stood
 * there, and {{ types a single brace.
 */
async function type(name: string, text: string): Promise<void> {
  await click(named('textbox', name))
  await userEvent.keyboard(text)
}

test('what is typed stays as it is, and the other fields stay too', async () => {
  // Neither entry is covered by the schema: other is no property of it, and huge is not among the
  // sizes. Both have to outlive the edits next to them.
  await render(<Field schema={PLACE} start={{ other: 1, size: 'huge' }} />)
  await type('Cities', 'New York, , Rome')
  await expect.element(named('textbox', 'Cities')).toHaveValue('New York, , Rome')
  await type('Price', '1.50')
  await expect.element(named('textbox', 'Price')).toHaveValue('1.50')
  await click(named('checkbox', 'Open'))
  // The blank between the commas makes no city though it stays in the text, 1.50 becomes 1.5, and
  // the kind comes from the const.
  expect(value).toEqual({
    __kind: 'place',
    other: 1,
    size: 'huge',
    cities: ['New York', 'Rome'],
    price: 1.5,
    open: true,
  })
  await type('Price', '{Control>}a{/Control}12a')
  await userEvent.selectOptions(page.getByRole('combobox', { name: 'Size' }), 'small')
  // No number can be made of 12a, so it goes up as text instead of being lost.
  expect(value).toMatchObject({ price: '12a', size: 'small' })
  // With the keyboard elsewhere, the text is written anew from the two cities, without the empty
  // piece.
  await expect.element(named('textbox', 'Cities')).toHaveValue('New York, Rome')
})

test('half-typed JSON is not passed on', async () => {
  await render(<Field schema={PLACE} start={{ free: [1] }} />)
  await type('Free', '{Control>}a{/Control}{{')
  await expect.element(page.getByText('Not valid JSON yet')).toBeVisible()
  // Not even the kind has been added, as nothing was handed up.
  expect(value).toEqual({ free: [1] })
  await type('Free', '{Control>}a{/Control}{Backspace}')
  // An emptied editor means null; the key itself stays.
  expect(value).toEqual({ __kind: 'place', free: null })
})

test('when an entry goes, the next one shows its own values, and one that fits no form stays', async () => {
  const list = { type: 'array', items: { ...PLACE, type: 'object' } }
  await render(<Field schema={list} start={[{ free: { a: 1 } }, { free: { b: 2 } }, 'Rome']} />)
  await click(button('Remove item 1'))
  await expect.element(named('textbox', 'Free')).toHaveValue('{\n  "b": 2\n}')
  // Names follow the place, so what was the third entry is now item 2. Being a string, it is still
  // drawn as JSON.
  await expect.element(named('textbox', 'item 2')).toHaveValue('Rome')
  await click(button('Add item'))
  expect(value).toEqual([{ free: { b: 2 } }, 'Rome', { __kind: 'place' }])
})

test('what is half typed in an entry goes with it', async () => {
  // The two entries are equal, so only the unfinished text can show which of them went.
  const list = { type: 'array', items: { type: 'object', properties: { free: {} } } }
  await render(<Field schema={list} start={[{}, {}]} />)
  await click(named('textbox', 'Free').first())
  await userEvent.keyboard('{{')
  await expect.element(page.getByText('Not valid JSON yet')).toBeVisible()
  await click(button('Remove item 1'))
  await expect.element(named('textbox', 'Free')).toHaveValue('')
  await expect.element(button('Remove item 1')).toHaveFocus()
})

test('records of one definition are called by their own names', async () => {
  const address = { title: 'Address', type: 'object', properties: { city: { type: 'string' } } }
  // Billing has no title beside its reference and goes by its property name; shipping brings a
  // title of its own.
  const of = { $ref: '#/$defs/address' }
  const schema = { $defs: { address }, properties: { billing: of, shipping: { ...of, title: 'Ship to' } } }
  await render(<Field schema={schema} start={{}} />)
  await expect.element(named('group', 'Billing')).toBeVisible()
  await expect.element(named('group', 'Ship to')).toBeVisible()
})

const ADDRESS = { type: 'object', properties: { city: { type: 'string' }, street: { type: 'string' } } }

test('the form takes the place of JSON only once the editor has been left', async () => {
  const schema = { properties: { home: ADDRESS, name: { type: 'string' } } }
  await render(
    <>
      <Field schema={schema} start={{ home: 'Rome' }} />
      <div style={{ height: 2000 }} />
    </>,
  )
  await type('Home', '{Control>}a{/Control}{{"city": "Rome"}')
  expect(value).toEqual({ home: { city: 'Rome' } })
  // The value would already fit the form, yet the editor keeps its place while the keyboard is in
  // it.
  await expect.element(named('textbox', 'Home')).toHaveFocus()

  // A text that is no JSON yet waits for its writer.
  await userEvent.keyboard(',')
  await click(named('textbox', 'Name'))
  await expect.element(named('textbox', 'Home')).toHaveValue('{"city": "Rome"},')
  // Takes the comma off again, so that the text is an object once more.
  await type('Home', '{Control>}{End}{/Control}{Backspace}')

  const top = () => named('textbox', 'Name').element().getBoundingClientRect().top
  // Starting a little way down leaves room to scroll either way, whether the form is taller or
  // shorter than the editor.
  window.scrollTo({ top: 20, behavior: 'instant' })
  const before = top()
  await click(named('textbox', 'Name'))
  await expect.element(named('textbox', 'City')).toHaveValue('Rome')
  await expect.element(named('textbox', 'Name')).toHaveFocus()
  expect(Math.abs(top() - before)).toBeLessThanOrEqual(1)
})

test('a press that leaves JSON reaches what it was meant for', async () => {
  await render(<Field schema={{ type: 'array', items: ADDRESS }} start={['Rome', 'Oslo']} />)
  await type('item 1', '{Control>}a{/Control}{Backspace}')
  await click(button('Remove item 2'))
  // Oslo is gone although the editor of item 1 was still open at the press. Its emptied text
  // counts as null, which an entry draws as a form.
  expect(value).toEqual([null])
  await expect.element(named('textbox', 'City')).toBeVisible()

  await click(button('Add item'))
  await expect.poll(() => value).toEqual([null, {}])
})

test('Tab leads from JSON to the next control, and the form comes behind it', async () => {
  await render(<Field schema={{ type: 'array', items: ADDRESS }} start={['Rome']} />)
  await type('item 1', '{Control>}a{/Control}{Backspace}{Tab}')
  await expect.element(button('Remove item 1')).toHaveFocus()
  await expect.element(named('textbox', 'City')).toBeVisible()
  // Asked again once the form is there, since the swap could have taken the keyboard away.
  await expect.element(button('Remove item 1')).toHaveFocus()
})
