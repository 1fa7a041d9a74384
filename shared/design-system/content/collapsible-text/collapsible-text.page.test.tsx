/*
 * Tests the folding text in a real browser, since line heights, overflow and focus need true
 * layout. A small owner holds the open state inside a card that can be pressed, so a test sees
 * both the toggling and whether a press leaks out to the card.
 */
import { button, click, pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CollapsibleText, type CollapsibleTextProps } from '.'

const onCard = vi.fn()

function Text({ lines, children, ...props }: Partial<CollapsibleTextProps> & { lines: number }) {
  const [expanded, setExpanded] = useState(false)
  return (
    // biome-ignore lint/a11y: it stands for a card that can be pressed.
    <div style={{ font: '20px/20px sans-serif' }} onClick={onCard} onKeyDown={({ key }) => key === 'Enter' && onCard()}>
      <CollapsibleText {...props} expanded={expanded} onExpandedChange={setExpanded}>
        {'x\n'.repeat(lines)}
        {children}
      </CollapsibleText>
    </div>
  )
}

test.for(['normal', '30px'])('a text with a line height of %s is cut after four lines', async (lineHeight) => {
  const { container } = await render(
    <div style={{ fontSize: 20 }}>
      <div style={{ lineHeight }}>
        <CollapsibleText expanded={false} onExpandedChange={() => {}}>
          {'x\n'.repeat(9)}
        </CollapsibleText>
      </div>
    </div>,
  )
  const cut = container.querySelector<HTMLElement>('[style*=max-height]')
  // "normal" does not parse as a number, so a line counts as 1.4 × 20px = 28px and four make
  // 112px. With 30px a line they make 120px.
  expect(cut?.style.maxHeight).toBe(lineHeight === 'normal' ? '112px' : '120px')
})

test.for([false, true])(
  'a long text opens and closes by one button, and the card around it stays: in words %s',
  async (showLabel) => {
    // Four lines just fill the default of four, so nothing overflows and there is no button. Nine
    // do overflow.
    const { rerender } = await render(<Text lines={4} showLabel={showLabel} />)
    expect(page.getByRole('button').elements()).toEqual([])
    await rerender(<Text lines={9} showLabel={showLabel} />)
    await expect.element(button('Expand text')).toHaveAttribute('aria-expanded', 'false')
    await click(button('Expand text'))
    // The label changes but the button element stays the same, which is why it still has the
    // keyboard for the Enter that follows.
    await expect.element(button('Collapse text')).toHaveFocus()
    await pressTo('{Enter}', button('Expand text'))
    expect(onCard).not.toHaveBeenCalled()
  },
)

test('the keyboard opens a text whose hidden part it comes to', async () => {
  await render(
    <Text lines={9}>
      <a href="#more">More</a>
    </Text>,
  )
  // The link stands on the tenth line, below the cut, yet comes before the toggle in tab order.
  // Focus on it has to open the text.
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('link')).toHaveFocus()
  await expect.element(button('Collapse text')).toBeVisible()
})
