/*
 * Measures how much work one small change causes: one letter typed in a large form, and one row
 * ticked in a long list. Both count calls in a variable outside the component, so counting causes
 * no render itself.
 */
import { type HostJsonViewerProps, registerHostJson } from '@quendal/design-system/host-json'
import { useRowSelection } from '@quendal/design-system/selection-bar'
import { benchmark } from '@quendal/testing/benchmark'
import { useState } from 'react'
import { expect } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { StructuredValueField } from '.'

/**
 * An empty schema resolves to `json` mode, whose editor draws the registered viewer. Counting the
 * viewer's draws thus counts fields.
 */
const NAMES = Array.from({ length: 200 }, (_, number) => `field${number}`)
const SCHEMA = { properties: Object.fromEntries(NAMES.map((name) => [name, {}])) }

benchmark('A form by a schema, with 200 fields', async (row) => {
  let draws = 0
  function Viewer({ value, onChange }: HostJsonViewerProps) {
    draws++
    return <input value={String(value ?? '')} onChange={({ target }) => onChange?.(target.value, target.value)} />
  }
  registerHostJson(Viewer)
  function Form() {
    const [value, setValue] = useState<unknown>({})
    return <StructuredValueField schema={SCHEMA} value={value} onChange={setValue} />
  }
  await render(<Form />)
  await page.getByRole('textbox').first().click()
  // Set back after the click, so that the first render and the focus aren't counted.
  draws = 0
  await userEvent.keyboard('a')
  row('fields drawn again for a letter', draws, 1)
  // The registration outlives the rendered form, so it is taken back for whatever runs next.
  registerHostJson(undefined)
})

benchmark('A list of 10,000 rows that can be ticked', async (row) => {
  const rows = Array.from({ length: 10_000 }, (_, number) => number)
  let reads = 0
  // Filled on each render, so the benchmark can tick a row without drawing 10,000 of them.
  let toggle: (key: number) => void = () => {}
  function List() {
    const selection = useRowSelection(rows, (number) => {
      reads++
      return number
    })
    toggle = selection.toggle
    return selection.rows.length
  }
  const { container } = await render(<List />)
  toggle(5)
  await expect.poll(() => container.textContent).toBe('1')
  // Divided by the row count, 10,000 reads come out as one pass.
  row('times that ticking one passes over them', reads / rows.length, 1)
})
