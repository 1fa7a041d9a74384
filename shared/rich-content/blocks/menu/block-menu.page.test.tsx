import { doublePress } from '@quendal/design-system/layers/testing/hands'
import { registerKindHost } from '@quendal/rich-content/host'
import { loadAdvancedMenu } from '@quendal/rich-content/late-parts'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useRef, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BlockHeaderRowBase } from '../header/block-header-row'
import { BlockMenuSlot } from './block-menu-button'
import { BlockMenuOptionsProvider } from './contexts'
import { BlockOverflowMenu } from './overflow-menu'
import { type BlockMenuRow, collectBlockMenuRows, subscribeBlockMenuRows } from './rows'
import { BlockMenuScope, useBlockMenuRows, useBlockMenuRowsOnRef } from './scope'

beforeEach(() => {
  freshHost()
  registerKindHost({ unifiedBlocks: true })
})

const ran = vi.fn()
const row = (id: BlockMenuRow['id'], label: string, more?: Partial<BlockMenuRow>): BlockMenuRow => ({
  id,
  label,
  run: () => ran(label),
  ...more,
})

function Rows({ rows }: { rows: readonly BlockMenuRow[] }) {
  useBlockMenuRows(rows)
  return <i data-rows="" />
}

const labels = (container: Element, selector = '[data-rows]') =>
  collectBlockMenuRows(container.querySelector(selector)).map(({ label }) => label)

const blockButton = page.getByRole('button', { name: 'This block' })

test('the nearest block gives each row, and the order is that of all menus', async () => {
  const { container } = await render(
    <BlockMenuScope>
      <Rows rows={[row('print', 'Print'), row('copy', 'Copy the outer one')]} />
      <BlockMenuScope>
        <section>
          <Rows rows={[row('copy', 'Copy block'), row('elsewhere' as 'copy', 'Never shown')]} />
        </section>
      </BlockMenuScope>
    </BlockMenuScope>,
  )
  expect(labels(container, 'section')).toEqual(['Copy block', 'Print'])
})

test('a presentation leaves out governed rows, but none that the embedding gives', async () => {
  const { container } = await render(
    <BlockMenuOptionsProvider value={{ menu_rows: ['copy'] }}>
      <BlockMenuScope>
        <Rows
          rows={[
            row('controls', 'Controls'),
            row('fullscreen', 'Full screen'),
            row('window', 'Window', { host: true }),
            row('copy', 'Copy block'),
          ]}
        />
      </BlockMenuScope>
    </BlockMenuOptionsProvider>,
  )
  expect(labels(container)).toEqual(['Controls', 'Window', 'Copy block'])
})

test('when the later of two views with one row goes, the other’s row is there again', async () => {
  const Two = ({ both }: { both: boolean }) => (
    <BlockMenuScope>
      <Rows rows={[row('copy', 'Copy the view')]} />
      {both && <Rows rows={[row('copy', 'Copy the table')]} />}
    </BlockMenuScope>
  )
  const { container, rerender } = await render(<Two both />)
  expect(labels(container)).toEqual(['Copy the table'])
  await rerender(<Two both={false} />)
  expect(labels(container)).toEqual(['Copy the view'])
})

test('new words are told to the menus around, a new action isn’t but runs', async () => {
  const Changing = ({ label, act }: { label: string; act: () => void }) => (
    <BlockMenuScope>
      <Rows rows={[row('chart', label, { run: act })]} />
    </BlockMenuScope>
  )
  const { container, rerender } = await render(<Changing label="Chart this" act={() => ran('old')} />)
  const told = vi.fn()
  const stop = subscribeBlockMenuRows(told)
  const [shown] = collectBlockMenuRows(container.querySelector('[data-rows]'))
  await rerender(<Changing label="Chart this" act={() => ran('new')} />)
  expect(told).not.toHaveBeenCalled()
  shown?.run()
  expect(ran).toHaveBeenLastCalledWith('new')
  await rerender(<Changing label="Hide chart" act={() => {}} />)
  expect(told).toHaveBeenCalledTimes(1)
  stop()
})

// Before all others that open a menu, since its code is loaded once.
test('a menu whose code comes late stays away when nobody waits for it any more', async () => {
  await render(
    <BlockMenuScope>
      <BlockHeaderRowBase title="Tides" />
      <Rows rows={[row('copy', 'Copy block')]} />
    </BlockMenuScope>,
  )
  ;(blockButton.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}{Escape}')
  await loadAdvancedMenu()
  await expect.element(blockButton).toHaveAttribute('aria-expanded', 'false')
  expect(page.getByRole('menu').elements()).toEqual([])
})

test('the first header of a block opens its menu; a press on a row runs it and doesn’t reach the block', async () => {
  const pressed = vi.fn()
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a header that folds its block.
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same.
    <div onClick={pressed}>
      <BlockMenuScope>
        <BlockHeaderRowBase title="First" />
        <BlockHeaderRowBase title="Second" />
        <Rows
          rows={[row('copy', 'Copy block'), row('print', 'Print', { disabled: true, reason: 'Nothing to print' })]}
        />
      </BlockMenuScope>
      <BlockMenuScope>
        <BlockHeaderRowBase title="Without rows" />
      </BlockMenuScope>
    </div>,
  )
  expect(blockButton.elements().map((button) => button.closest('[data-block-header]')?.textContent)).toEqual(['First'])
  await blockButton.click()
  await expect.element(page.getByText('Nothing to print')).toBeVisible()
  await page.getByRole('menuitem', { name: 'Copy block' }).click()
  expect(ran).toHaveBeenLastCalledWith('Copy block')
  expect(pressed).not.toHaveBeenCalled()
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
})

test('once the first header goes, the next one opens the menu', async () => {
  const Two = ({ both }: { both: boolean }) => (
    <BlockMenuScope>
      {both && <BlockHeaderRowBase title="Tide table" />}
      <BlockHeaderRowBase title="Tides" />
      <Rows rows={[row('print', 'Print')]} />
    </BlockMenuScope>
  )
  const { container, rerender } = await render(<Two both />)
  const titles = () => [...container.querySelectorAll('[data-block-header]:has(button)')].map((one) => one.textContent)
  await expect.poll(titles).toEqual(['Tide table'])
  await rerender(<Two both={false} />)
  await expect.poll(titles).toEqual(['Tides'])
})

test('a double press on the button opens its menu, a later press closes it, and Enter opens it again', async () => {
  await render(
    <BlockMenuScope>
      <BlockHeaderRowBase title="Tides" />
      <Rows rows={[row('copy', 'Copy block')]} />
    </BlockMenuScope>,
  )
  const button = blockButton.element()
  await doublePress(blockButton)
  await expect.element(page.getByRole('menu')).toBeVisible()
  await userEvent.click(button)
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
  await expect.element(blockButton).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('menu')).toBeVisible()
})

test('a page with a menu of its own for the block takes the press over', async () => {
  const { container } = await render(
    <BlockMenuScope>
      <header data-block-header="">
        <BlockMenuSlot />
      </header>
      <Rows rows={[row('copy', 'Copy block')]} />
    </BlockMenuScope>,
  )
  const takeOver = vi.fn((event: Event) => event.preventDefault())
  container.addEventListener('contextmenu', takeOver)
  await blockButton.click()
  expect(takeOver).toHaveBeenCalledTimes(1)
  expect(page.getByRole('menu').elements()).toEqual([])
})

test('a view’s own menu takes the rows of its block, and no header has a button then', async () => {
  const items = [
    { key: 'sort', label: 'Sort' },
    { key: 'copy', label: 'Copy block' },
  ]
  const Block = ({ hasMenu }: { hasMenu: boolean }) => (
    <BlockMenuScope>
      <BlockHeaderRowBase title="Prices" actions={hasMenu && <BlockOverflowMenu items={items} />} />
      <Rows rows={[row('copy', 'Copy block'), row('download', 'Download CSV')]} />
    </BlockMenuScope>
  )
  const { rerender } = await render(<Block hasMenu={false} />)
  await expect.element(blockButton).toBeVisible()
  await rerender(<Block hasMenu />)
  await expect.element(blockButton).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'More actions' }).click()
  await expect.element(page.getByRole('menuitem', { name: 'Sort' })).toBeVisible()
  const shown = page
    .getByRole('menuitem')
    .elements()
    .map(({ textContent }) => textContent)
  expect(shown).toEqual(['Sort', 'Copy block', 'Download CSV'])
  await userEvent.keyboard('{Escape}')
})

test('with unified blocks off no header has a button, and menus show their own actions alone', async () => {
  registerKindHost({ unifiedBlocks: false })
  await render(
    <BlockMenuScope>
      <BlockHeaderRowBase title="Prices" actions={<BlockOverflowMenu items={[{ key: 'sort', label: 'Sort' }]} />} />
      <Rows rows={[row('copy', 'Copy block')]} />
    </BlockMenuScope>,
  )
  await page.getByRole('button', { name: 'More actions' }).click()
  await expect.element(page.getByRole('menuitem', { name: 'Sort' })).toBeVisible()
  expect({ buttons: blockButton.elements(), items: page.getByRole('menuitem').elements().length }).toEqual({
    buttons: [],
    items: 1,
  })
  await userEvent.keyboard('{Escape}')
})

test('an element that becomes a scope while its blocks are drawn gives its rows to their headers', async () => {
  function Late() {
    const place = useRef<HTMLDivElement>(null)
    const [isOffered, setOffered] = useState(false)
    useBlockMenuRowsOnRef(place, [isOffered && row('hide', 'Hide content')])
    return (
      <div ref={place}>
        <BlockHeaderRowBase title="Prices" />
        <button type="button" onClick={() => setOffered(true)}>
          {'Offer'}
        </button>
      </div>
    )
  }
  await render(<Late />)
  expect(blockButton.elements()).toEqual([])
  await page.getByRole('button', { name: 'Offer' }).click()
  await expect.element(blockButton).toBeVisible()
})

test('200 blocks with three rows each: every header looks for its place once', async () => {
  const names = Array.from({ length: 200 }, (_, index) => `Block ${index}`)
  const search = vi.spyOn(Element.prototype, 'querySelector')
  const told = vi.fn()
  const Block = ({ name }: { name: string }) => (
    <BlockMenuScope>
      <BlockHeaderRowBase title={name} />
      <Rows rows={[row('copy', 'Copy block')]} />
      <Rows rows={[row('print', 'Print')]} />
      <Rows rows={[row('hide', 'Hide content')]} />
    </BlockMenuScope>
  )
  await render(names.map((name) => <Block key={name} name={name} />))
  const searches = search.mock.calls.filter(([selector]) => selector === '[data-block-header]').length
  search.mockRestore()
  expect({ searches, buttons: blockButton.elements().length }).toEqual({ searches: 200, buttons: 200 })

  // A change in one block is news to nobody else.
  const places = [...document.querySelectorAll('[data-rows]')]
  const stops = places.map((place) => subscribeBlockMenuRows(() => told(place), place))
  const { unmount } = await render(
    <BlockMenuScope>
      <Rows rows={[row('copy', 'Copy block')]} />
    </BlockMenuScope>,
  )
  await unmount()
  expect(told).not.toHaveBeenCalled()
  for (const stop of stops) stop()
})
