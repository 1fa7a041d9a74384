/*
 * Tests the tools around a table in a real browser: the sheet that closes after a choice, the hook
 * that folds what has no room, and the quick filters outside a table. Widths are really laid out
 * here, which the folding needs.
 */
import { button, click } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ToolbarFacets } from './toolbar-facets'
import { ToolsSheet } from './tools-sheet'
import { useToolbarFold } from './use-toolbar-fold'

test('the sheet of tools closes when something was chosen, not when a tool only opens more', async () => {
  await render(
    <ToolsSheet>
      <button type="button">Refresh</button>
      <button type="button" aria-haspopup="menu">
        Group by
      </button>
    </ToolsSheet>,
  )
  await click(button('Tools'))
  // This button has aria-haspopup, so the press doesn't count as a choice and the sheet stays.
  await click(button('Group by'))
  await expect.element(button('Refresh')).toBeVisible()
  await click(button('Refresh'))
  await expect.element(button('Refresh')).not.toBeInTheDocument()
})

function Toolbar({ width, tools }: { width: number; tools: string }) {
  // The element is kept in state, not in a ref, so that its arrival renders again and the hook
  // gets something to measure.
  const [part, setPart] = useState<HTMLElement | null>(null)
  const folds = useToolbarFold(part, true)
  return (
    <div data-orvek-table-toolbar="" style={{ width, display: 'flex' }}>
      <span ref={setPart} style={{ whiteSpace: 'nowrap', flexShrink: 0 }}>
        {folds ? '…' : tools}
      </span>
    </div>
  )
}

test('tools fold where they have no room, and come back when they have', async () => {
  const tools = 'Columns Refresh Add Export'
  const { container, rerender } = await render(<Toolbar width={600} tools={tools} />)
  await expect.element(container).toHaveTextContent(tools)
  await rerender(<Toolbar width={80} tools={tools} />)
  await expect.element(container).toHaveTextContent('…')
  // Only the dots are laid out now. The width measured before folding decides that the full text
  // fits into 600 pixels again.
  await rerender(<Toolbar width={600} tools={tools} />)
  await expect.element(container).toHaveTextContent(tools)
})

function Sizes() {
  // No default is declared, so the first option's empty value is the one at rest and shows no
  // clear button.
  const [value, setValue] = useState('')
  const options = [
    { value: '', label: 'All' },
    { value: 's', label: 'Small', count: 1200 },
  ]
  return (
    <ToolbarFacets facets={[{ id: 'size', type: 'button-group', label: 'Size', value, options, onChange: setValue }]} />
  )
}

test('a quick filter is cleared by its own button, which rests with it', async () => {
  await render(<Sizes />)
  const clear = button('Clear Size filter')
  await expect.element(clear).not.toBeInTheDocument()
  await click(page.getByRole('button', { name: 'Small 1,200' }))
  await click(clear)
  await expect.element(button('All')).toHaveAttribute('aria-pressed', 'true')
  await expect.element(clear).not.toBeInTheDocument()
})
