import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { PickOne, type PickOption } from '.'

const CITIES = ['Lisbon', 'Porto', 'Rome', 'Oslo', 'Riga', 'Turku', 'Bergen', 'Ghent']
const options = CITIES.map((label): PickOption => ({ value: label, label, group: label.length > 5 ? 'Long' : 'Short' }))

function Pick({ count }: { count: number }) {
  const [value, setValue] = useState('Lisbon')
  return <PickOne label="City" value={value} onChange={setValue} options={options.slice(0, count)} />
}

test.for([
  [7, 'list', 'Por'],
  [8, 'search', 'gh'],
] as const)('of %i options one is picked by keys from a %s', async ([count, look, typed]) => {
  await render(<Pick count={count} />)
  const trigger = page.getByRole('combobox', { name: 'City', exact: true })
  const control = () => trigger.element().closest('[data-records-pick-one]')
  expect(control()?.getAttribute('data-records-pick-one')).toBe(look)
  trigger.element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('option', { name: /^Porto/ })).toBeVisible()
  await userEvent.keyboard(typed)
  const wanted = CITIES.find((city) => city.toLowerCase().startsWith(typed.toLowerCase())) ?? ''
  await expect.element(page.getByRole('option', { name: new RegExp(`^${wanted}`) })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => control()?.getAttribute('data-pick-value')).toBe(wanted)
  await expect.element(trigger).toHaveTextContent(wanted)
  await expect.element(trigger).toHaveFocus()
})

test('what isn’t listed has no match', async () => {
  await render(<Pick count={8} />)
  await page.getByRole('combobox', { name: 'City', exact: true }).click()
  await userEvent.keyboard('zz')
  await expect.element(page.getByText('No match')).toBeVisible()
})
