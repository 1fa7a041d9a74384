// Pages hold hundreds of controls that open something, and most are never opened.
import { FieldHelp } from '@quendal/design-system/configuration'
import { OptionCombobox } from '@quendal/design-system/option-combobox'
import { benchmark } from '@quendal/testing/benchmark'
import { Profiler } from 'react'
import { vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DateField } from '.'

const NUMBERS = [...Array(500).keys()]

/** Where a listener hears the whole page. */
const isPageWide = (target: unknown) =>
  target === window || target === document || target === document.body || target instanceof MediaQueryList

function countPageWatchers() {
  const listens = vi.spyOn(EventTarget.prototype, 'addEventListener')
  const observes = [ResizeObserver, MutationObserver, IntersectionObserver].map((kind) =>
    vi.spyOn(kind.prototype, 'observe'),
  )
  return () =>
    listens.mock.contexts.filter(isPageWide).length + observes.reduce((sum, { mock }) => sum + mock.calls.length, 0)
}

benchmark('500 closed date fields, comboboxes and helps', async (row) => {
  // React's own listeners come with the first page.
  await render(<DateField />)
  const watchers = countPageWatchers()
  const draws: number[] = []
  const { container } = await render(
    NUMBERS.map((number) => (
      <Profiler key={number} id="controls" onRender={() => draws.push(number)}>
        <DateField aria-label={`Day ${number}`} value="2024-03-05" />
        <OptionCombobox ariaLabel={`Font ${number}`} value="Inter" options={['Inter', 'Lora']} />
        <FieldHelp label={`Help ${number}`}>In a panel</FieldHelp>
      </Profiler>
    )),
  )
  row('listeners and observers of the page', watchers(), 0)
  row('panels', document.body.querySelectorAll('[role=dialog], [role=listbox], [role=grid]').length, 0)
  vi.restoreAllMocks()
  container.scrollIntoView()
  draws.length = 0
  for (const name of ['Day 0', 'Font 0']) {
    await page.getByRole(name.startsWith('Day') ? 'textbox' : 'combobox', { name, exact: true }).click()
    await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
    await userEvent.keyboard('{Escape}')
  }
  row('others drawn again when one opens', draws.filter((number) => number > 0).length, 0)
})
