/*
 * Measures how much work the block controls cause, in counts of parses, writes, draws and rows
 * rather than in time. `Block` keeps its text in state and hands it through the edit provider to
 * `View`, which takes its controls from the csv definition, so spies on `csv` see the readings. A
 * measurement gives `row` a name, the count and the value set beside it. Spies and counters are
 * set or cleared just before the steps they count.
 */
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { benchmark } from '@quendal/testing/benchmark'
import { Profiler, useCallback, useState } from 'react'
import { afterEach, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BlockMenuScope } from '../../blocks/menu/scope'
import { csvControl as csv } from '../editors/delimited'
import { BlockControlsSlot, BlockEditProvider, useBlockEdit } from './'
import { LatePanelButton } from './late-panel'
import { useBlockControlsFor } from './use-block-controls-for'

const panelIsOpen = () => vi.waitUntil(() => named('dialog', 'Controls').query(), { timeout: 60_000 })

afterEach(() => vi.restoreAllMocks())

function View({ text }: { text: string }) {
  return <BlockControlsSlot controls={useBlockControlsFor(csv, text, useBlockEdit())} />
}

function Block({ given }: { given: string }) {
  const [text, setText] = useState(given)
  // It stays the same function between draws; a new one would make the provider build a new edit
  // and draw its readers again.
  const replace = useCallback((_: string, next: string) => setText(next), [])
  return (
    <BlockEditProvider source={text} replace={replace}>
      <BlockMenuScope>
        <View text={text} />
      </BlockMenuScope>
    </BlockEditProvider>
  )
}

benchmark('200 blocks with fields', async (row) => {
  const parse = vi.spyOn(csv, 'parse')
  const draws: number[] = []
  const blocks = [...Array(200).keys()].map((number) => (
    <Profiler key={number} id="block" onRender={() => draws.push(number)}>
      <Block given={`name,born\nAda ${number},1815`} />
    </Profiler>
  ))
  await render(blocks)
  row('readings of their texts', parse.mock.calls.length, 200)
  // This has to come before the first click, which loads the panel's code.
  row('copies of the panel’s code loaded', Number(LatePanelButton.isLoaded()), 0)
  await click(button('Controls').first())
  await panelIsOpen()
  // What the first opening drew is dropped. Blocks 0 and 1 close and open a panel after this, so
  // the count takes in those from 2 on.
  draws.length = 0
  await userEvent.keyboard('{Escape}')
  await click(button('Controls').nth(1))
  await panelIsOpen()
  row('other blocks drawn again when one opens its panel', new Set(draws.filter((number) => number > 1)).size, 0)
})

benchmark('A table of 2,000 rows', async (row) => {
  const rows = [...Array(2000).keys()].map((number) => `Ada ${number},${number}`)
  await render(<Block given={['name,born', ...rows].join('\n')} />)
  await click(button('Controls'))
  await panelIsOpen()
  const drawn = document.querySelectorAll('[data-control-rows=rows] [data-control-row]').length
  row('rows that the panel draws when it opens', drawn, 'under 100')

  // The spies start after the panel has opened, so the readings for drawing it are not counted.
  const [parse, serialize] = [vi.spyOn(csv, 'parse'), vi.spyOn(csv, 'serialize')]
  document.querySelector<HTMLInputElement>('[data-control-rows=rows] [data-control-input=c0]')?.focus()
  await userEvent.keyboard('x')
  row('readings of the text when a letter is typed', parse.mock.calls.length, 0)
  await userEvent.keyboard('{Enter}')
  row('readings when a cell is committed', parse.mock.calls.length, 1)
  row('writings', serialize.mock.calls.length, 1)
})
