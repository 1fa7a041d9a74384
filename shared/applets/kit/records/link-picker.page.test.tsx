/*
 * Exercises the link picker in a browser, in its single form with a combobox and its multi form
 * with checkboxes, against a pretend host whose tables each test supplies. A test wraps methods of
 * the host's data channel to delay, reorder or shorten what the store answers, and it does so
 * before rendering, so that the first read already meets the wrapper. It then types and clicks as
 * a person would, and polls the options, the checkbox labels or the links handed to the callback.
 * Much of this concerns order: rows that can be chosen already must keep their places when later
 * answers arrive.
 */
import { click, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AppletFrame } from '../frame/applet-frame'
import { pretendHost } from '../testing/pretend-host'
import { LinkPicker } from './link-picker'

/** The first column of each of its tables is the rows' title. */
function hostWith(customers: readonly Record<string, string>[]) {
  const { channel } = pretendHost({ tables: { customers } })
  const { data } = channel
  const { columns } = data
  // The picker names rows by the column marked as title, so the first column gets that mark here.
  // A failed read passes through unchanged. The original method was taken out beforehand, or the
  // wrapper would call itself.
  data.columns = async (alias) => {
    const read = await columns(alias)
    return read.ok ? { ...read, data: read.data.map((column, index) => ({ ...column, title: index === 0 })) } : read
  }
  return channel
}

test('a row is found by its letters without their accents', async () => {
  const channel = hostWith([{ name: 'Birchwood Deli' }, { name: 'Café Émile' }])
  const choose = vi.fn()
  await render(
    <AppletFrame host={channel}>
      <LinkPicker source="customers" name="Customer" value={null} onValueChange={choose} />
    </AppletFrame>,
  )
  await click(named('combobox', 'Customer'))
  await userEvent.keyboard('cafe')
  // The locator gives no name and a click needs a single match, so this also requires that
  // Birchwood Deli has been filtered out.
  await click(page.getByRole('option'))
  // Each call holds one argument, a list of links, so flattening by two levels leaves the bare
  // links. One entry means that one link was handed over in total.
  await expect.poll(() => choose.mock.calls.flat(2)).toMatchObject([{ label: 'Café Émile' }])
})

test('a name that is typed before the rows are there finds its row', async () => {
  const channel = hostWith([{ name: 'Birchwood Deli' }, { name: 'Fjord Foods' }])
  const { list } = channel.data
  const loaded = Promise.withResolvers<void>()
  channel.data.list = async (alias, options) => {
    // Only the customers wait. The orders are answered at once, which lets the applet become
    // visible.
    if (alias === 'customers') await loaded.promise
    return list(alias, options)
  }
  const choose = vi.fn()
  const pickerOf = (source: string) => (
    <AppletFrame host={channel}>
      <LinkPicker key={source} source={source} name={source} value={null} onValueChange={choose} />
    </AppletFrame>
  )
  // An applet is hidden until its first rows are there, so these are of another page.
  const { rerender } = await render(pickerOf('orders'))
  await expect.element(named('combobox', 'orders')).toBeVisible()
  // The picker's key is its source, so this mounts a fresh picker with an empty query inside the
  // frame that is already visible.
  await rerender(pickerOf('customers'))
  await click(named('combobox', 'customers'))
  await userEvent.keyboard('fjo')
  // The letters are typed while the rows are still held back, so the combobox must already be
  // there and keep them until the answer comes.
  await expect.element(page.getByText('Searching')).toBeVisible()
  loaded.resolve()
  await expect.element(page.getByRole('option')).toHaveTextContent('Fjord Foods')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => choose.mock.calls.flat(2)).toMatchObject([{ label: 'Fjord Foods' }])
})

test('rows of one name are told apart', async () => {
  const channel = hostWith([
    { name: 'Birchwood Deli', city: 'Lyon' },
    { name: 'Birchwood Deli', city: 'Porto' },
    { name: 'Café Émile', city: 'Lyon' },
  ])
  await render(
    <AppletFrame host={channel}>
      <LinkPicker source="customers" name="Customer" value={null} onValueChange={() => {}} />
      <LinkPicker multi source="customers" name="Customers" value={null} onValueChange={() => {}} />
    </AppletFrame>,
  )
  await expect.element(named('checkbox', 'Birchwood Deli · Porto')).toBeVisible()
  await expect.element(named('checkbox', 'Café Émile')).toBeVisible()
  await click(named('combobox', 'Customer'))
  const described = () =>
    page
      .getByRole('option')
      .elements()
      .map((option) => document.getElementById(option.getAttribute('aria-describedby') ?? '')?.textContent)
  // Café Émile shares its name with no row, so its option has no description: the lookup of an
  // empty id finds no element and gives undefined.
  await expect.poll(described).toEqual(['Lyon', 'Porto', undefined])
})

test('a row that somebody adds meanwhile comes below those that can be chosen already', async () => {
  const channel = hostWith([{ name: 'Fjord Foods' }, { name: 'Hillside Hotel' }])
  const { list, create } = channel.data
  // As stores do, the newest first.
  channel.data.list = async (alias, options) => {
    const read = await list(alias, options)
    return read.ok ? { ...read, data: { ...read.data, rows: read.data.rows.toReversed() } } : read
  }
  await render(
    <AppletFrame host={channel}>
      <LinkPicker source="customers" name="Customer" value={null} onValueChange={() => {}} />
      <LinkPicker multi source="customers" name="Customers" value={null} onValueChange={() => {}} />
    </AppletFrame>,
  )
  await click(named('combobox', 'Customer'))
  const names = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent)
  await expect.poll(() => names('[role=option]')).toEqual(['Hillside Hotel', 'Fjord Foods'])
  await create('customers', { name: 'Hillside Hotels' })
  const inPlace = ['Hillside Hotel', 'Fjord Foods', 'Hillside Hotels']
  // The store now lists Hillside Hotels first, yet both pickers must show it last, since the list
  // has stayed open and the query is unchanged.
  await expect.poll(() => [names('[role=option]'), names('fieldset label')]).toEqual([inPlace, inPlace])
  // Whoever opens the list again often looks for the one that was just added.
  await userEvent.keyboard('{Escape}')
  // The list has to be gone before the next click, which must count as a new opening: that is what
  // lets the store's own order apply.
  await expect.poll(() => names('[role=option]')).toEqual([])
  await click(named('combobox', 'Customer'))
  await expect.poll(() => names('[role=option]')).toEqual(['Hillside Hotels', 'Hillside Hotel', 'Fjord Foods'])
})

test('no checkbox moves when its neighbour is unchecked, or a late answer names a row that was only known as chosen', async () => {
  const channel = hostWith([{ name: 'Fjord Foods' }, { name: 'Hillside Hotel' }, { name: 'Moss Bakery' }])
  const { list, update } = channel.data
  // With two rows listed, customers-3 exists in the store but reaches the picker only through the
  // chosen value. No row at all has the id customers-9.
  let listed = 2
  channel.data.list = async (alias, options) => {
    const read = await list(alias, options)
    return read.ok ? { ...read, data: { ...read.data, rows: read.data.rows.slice(0, listed) } } : read
  }
  function Form() {
    // The form keeps the value, so unchecking really takes the link out of it and the picker alone
    // must remember the row.
    const [value, setValue] = useState<unknown>(
      ['customers-3', 'customers-9'].map((id) => ({ token: 'entity:record', id, label: `Chosen ${id}` })),
    )
    return <LinkPicker multi source="customers" name="Customers" value={value} onValueChange={setValue} />
  }
  await render(
    <AppletFrame host={channel}>
      <Form />
    </AppletFrame>,
  )
  const names = () => [...document.querySelectorAll('fieldset label')].map(({ textContent }) => textContent)
  const inPlace = ['Chosen customers-3', 'Chosen customers-9', 'Fjord Foods', 'Hillside Hotel']
  await expect.poll(names).toEqual(inPlace)
  await click(named('checkbox', 'Chosen customers-3'))
  await expect.element(named('checkbox', 'Chosen customers-3')).not.toBeChecked()
  expect(names()).toEqual(inPlace)
  // Raised before the update, so that the read which follows it includes the third row. That row
  // then takes over the place of the link with its id, under its new name.
  listed = 3
  await update('customers', 'customers-3', { name: 'Moss & Sons' }, 1)
  await expect.poll(names).toEqual(['Moss & Sons', ...inPlace.slice(1)])
})

test('what the store finds late comes below the rows that can be chosen already', async () => {
  const channel = hostWith([{ name: 'Alba' }, { name: 'Abel' }, { name: 'Alina' }])
  const { list } = channel.data
  const { promise: mayAnswer, resolve: letAnswer } = Promise.withResolvers<void>()
  // Of a very long list, only a search finds these rows.
  channel.data.list = async (alias, options) => {
    const read = await list(alias, {})
    if (!read.ok) return read
    if (options?.search === 'al') await mayAnswer
    // Without a search nothing is found, so every option comes from a search: "a" gives Abel and
    // Alina, "al" gives Alba and Alina.
    const found = { a: ['Abel', 'Alina'], al: ['Alba', 'Alina'] }[options?.search ?? ''] ?? []
    const rows = read.data.rows.filter(({ name }) => found.includes(String(name)))
    // The unsearched answer claims a far larger total and a further page, which makes the picker
    // ask the store as well as filter what it has.
    return {
      ok: true,
      data: { rows, total: options?.search ? rows.length : 20_000, cursor: options?.search ? null : '1' },
    }
  }
  await render(
    <AppletFrame host={channel}>
      <LinkPicker source="customers" name="Customer" value={null} onValueChange={() => {}} />
    </AppletFrame>,
  )
  await click(named('combobox', 'Customer'))
  const names = () =>
    page
      .getByRole('option')
      .elements()
      .map(({ textContent }) => textContent)
  await userEvent.keyboard('a')
  await expect.poll(names).toEqual(['Abel', 'Alina'])
  await userEvent.keyboard('l')
  // The answer for "al" is still held back. Of the earlier matches Alina fits the new letters and
  // stays, while Abel goes.
  await expect.poll(names).toEqual(['Alina'])
  letAnswer()
  // The store puts Alba before Alina, but Alina could be chosen already, so Alba goes below.
  await expect.poll(names).toEqual(['Alina', 'Alba'])
})
