/*
 * Tests the one-line fields in a real browser, because focus, computed colours, measured widths
 * and line wrapping are what is asserted. Neighbours that share their styles or page are tested
 * here too: checkbox, progress bar, select, chat row and writing add-ons. Tests that change the
 * page itself, such as its media rules or root font size, register the undoing with
 * `onTestFinished`, so that the next test finds the page as it was.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { atRest } from '@quendal/design-system/layers/testing/hands'
import { Progress } from '@quendal/design-system/progress'
import { Select, SelectContent, SelectItem, SelectTrigger } from '@quendal/design-system/select'
import {
  CompactChatRowLife,
  resolveWritingFieldAddOns,
  splitAddOnProps,
  type WritingFieldAddOns,
} from '@quendal/design-system/writing-add-ons'
import { heardConsole } from '@quendal/kit/testing/console'
import { resizePage } from '@quendal/testing/page-size'
import { useRef, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { composerFrameClass } from '../writing-field/composer/frame'
import { EnterInput, Field, Input, Label, SearchField } from '.'

test('Enter sends, but not the Enter that ends a composition', async () => {
  const [onEnter, onKeyDown, onSubmit] = [vi.fn(), vi.fn(), vi.fn((event) => event.preventDefault())]
  await render(
    <form onSubmit={onSubmit}>
      <EnterInput aria-label="Word" onEnter={onEnter} onKeyDown={onKeyDown} />
    </form>,
  )
  const input = page.getByRole('textbox')
  // Key code 229 is what browsers report for a key that an input method is handling.
  input.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true }))
  expect(onEnter).not.toHaveBeenCalled()
  await input.click()
  await userEvent.keyboard('{Enter}')
  // `onKeyDown` hears both presses, the composing one included, while `onEnter` hears only the
  // real one. The form is not submitted, because the field prevents the default of an Enter that
  // it hands to `onEnter`.
  expect([onEnter, onKeyDown, onSubmit].map(({ mock }) => mock.calls.length)).toEqual([1, 2, 0])
})

test('a press anywhere in a field reaches its input, and a null value stays controlled', async () => {
  // The `value` in `inputProps` must lose against the field's own, even though that is null.
  // `constructor` is a name that plain objects inherit, so a careless table lookup would find a
  // function there instead of nothing.
  await render(
    <>
      <SearchField placeholder="Find a client" value={null} onChange={() => {}} inputProps={{ value: 'ignored' }} />
      <Field aria-label="Free" bare underline />
      <Input aria-label="Sized" fieldWidth="3xl" minWidth="constructor" density="constructor" invalid />
    </>,
  )
  const search = page.getByRole('searchbox', { name: 'Find a client' })
  // The sibling before the input is the glyph, which takes focus to the input only because the
  // root is a label.
  await userEvent.click(search.element().previousElementSibling ?? document.body)
  await expect.element(search).toHaveFocus()
  // The `a` vanishes, since the search is controlled and its `onChange` keeps nothing. After the
  // Tab, `b` stays in the free field, which has no `value`.
  await userEvent.keyboard('a{Tab}b')
  await expect.element(search).toHaveValue('')
  await expect.element(page.getByRole('textbox', { name: 'Free' })).toHaveValue('b')
  const sized = page.getByRole('textbox', { name: 'Sized' })
  await expect.element(sized).toBeInvalid()
  // The unknown density falls back to `h-10`, which is 40 pixels at a root size of 16.
  expect(sized.element().getBoundingClientRect()).toMatchObject({ width: 112, height: 40 })
})

/** The rule, and all that are nested in it. */
const withInner = (rule: CSSRule): readonly CSSRule[] =>
  'cssRules' in rule ? [rule, ...[...(rule as CSSGroupingRule).cssRules].flatMap(withInner)] : [rule]

/** The test's page is never in high contrast by itself. */
function pretendHighContrast(): void {
  // Media rules may sit inside layers or other groups, so the nested rules are searched as well.
  for (const rule of [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules].flatMap(withInner))) {
    if (!(rule instanceof CSSMediaRule) || !/prefers-contrast/.test(rule.conditionText)) continue
    const asked = rule.media.mediaText
    // Rewriting the query to `all` makes its rules apply at once. The old text is put back after
    // the test, as the style sheets belong to the whole page.
    rule.media.mediaText = 'all'
    onTestFinished(() => {
      rule.media.mediaText = asked
    })
  }
}

test('a filled field has no line around it, but in high contrast', async () => {
  await render(<Field aria-label="Search" filled />)
  const frame = page.getByRole('textbox').element().closest('label') as HTMLElement
  // A colour with an alpha of 0 is still a computed border colour, so the alpha is what tells
  // whether a line shows.
  const hasLine = () => !/rgba\(.*, 0\)/.test(getComputedStyle(frame).borderTopColor)
  expect(hasLine()).toBe(false)
  pretendHighContrast()
  await expect.poll(hasLine).toBe(true)
})

test.each([
  ['ring around what has the keyboard', 'focus-ring', 'outlineColor'],
  ['line around a message that is written', composerFrameClass(), 'borderTopColor'],
] as const)('in high contrast, the %s is as strong as its colour', async (_what, className, line) => {
  await render(
    <button type="button" className={className}>
      Save
    </button>,
  )
  // The Tab gives the button keyboard focus, without which a focus ring would have nothing to
  // surround.
  await userEvent.keyboard('{Tab}')
  // Browsers write a translucent colour as `rgba(…)` and an opaque one as `rgb(…)`. Expecting a
  // pale line first proves that the pattern matches before its absence is taken as success.
  const isPale = () => /^rgba/.test(getComputedStyle(page.getByRole('button').element())[line])
  expect(isPale()).toBe(true)
  pretendHighContrast()
  await expect.poll(isPale).toBe(false)
})

test('in high contrast, a bar of which nothing is done is not filled', async () => {
  await render(<Progress track="neutral" value={0} aria-label="Packed" />)
  const isEmpty = () => /, 0\)$/.test(getComputedStyle(page.getByRole('progressbar').element()).backgroundColor)
  expect(isEmpty()).toBe(false)
  pretendHighContrast()
  await expect.poll(isEmpty).toBe(true)
})

test('a mixed box shows another glyph than a checked one, and its label checks it', async () => {
  await render(
    <Label gap="md">
      <Checkbox defaultChecked="indeterminate" /> All rows
    </Label>,
  )
  const box = page.getByRole('checkbox', { name: 'All rows' })
  // Both glyphs are in the document at once and styles hide one, so counting elements would prove
  // nothing. The check comes first, the mixed mark second.
  const drawn = () => [...box.element().querySelectorAll('svg')].map((glyph) => glyph.checkVisibility())
  await expect.element(box).toBePartiallyChecked()
  expect(drawn()).toEqual([false, true])
  await page.getByText('All rows').click()
  await expect.element(box).toBeChecked()
  expect(drawn()).toEqual([true, false])
})

/**
 * The test id carries the layout that `CompactChatRowLife` chose. The text cell is half the row as
 * a pill and the full row when stacked, so each switch changes the very width in which the text
 * wraps.
 */
function ChatRow({ text }: { text: string }) {
  const [stacked, setStacked] = useState(false)
  const [rowRef, textCellRef, textRef] = [
    useRef<HTMLDivElement>(null),
    useRef<HTMLDivElement>(null),
    useRef<HTMLTextAreaElement>(null),
  ]
  return (
    <div ref={rowRef} data-testid={stacked ? 'stacked' : 'pill'} style={{ width: '40ch', fontFamily: 'monospace' }}>
      <div ref={textCellRef} style={{ width: stacked ? '100%' : '50%' }}>
        <textarea ref={textRef} readOnly value={text} className="w-full" />
      </div>
      <CompactChatRowLife
        {...{ stacked, rowRef, textCellRef }}
        onStackedChange={setStacked}
        probe={{ textRef, text, width: 0 }}
      />
    </div>
  )
}

test('a chat row stacks when its text wraps, and is a pill again only when the text would fit the pill', async () => {
  const { rerender } = await render(<ChatRow text="" />)
  // The row is 40 characters wide, so a pill offers at most 20. 15 letters fit and 30 wrap; 25
  // would fit the stacked width but not the pill, so the row must stay stacked instead of flipping
  // back and forth. Only 15 make it a pill again. The order of the steps matters, because the
  // third depends on being stacked already.
  for (const [letters, layout] of [
    [15, 'pill'],
    [30, 'stacked'],
    [25, 'stacked'],
    [15, 'pill'],
  ] as const) {
    await rerender(<ChatRow text={'x'.repeat(letters)} />)
    expect(page.getByTestId(layout).query(), `${letters} letters`).not.toBeNull()
  }
})

test('a field without add-ons says so once, and keeps its fallback hooks when the host comes later', async () => {
  const heard = heardConsole()
  const useVoice = vi.fn()
  const { result, rerender } = await renderHook((addOns: WritingFieldAddOns = {}) =>
    resolveWritingFieldAddOns(addOns).useVoice({ enabled: true }),
  )
  // Changing to the host's hook between renders could alter the number or order of hooks, which
  // React forbids. The fallback of the first render therefore stays, and the warning is not
  // repeated.
  await rerender({ useVoice })
  expect(result.current.available).toBe(false)
  expect(useVoice).not.toHaveBeenCalled()
  expect(heard.warn).toEqual([expect.stringContaining('without its "useVoice" add-on')])
  // `own` goes to the add-ons because the second argument names it, `writeTarget` without being
  // named.
  expect(splitAddOnProps({ writeTarget: 1, className: 'a', own: 2 }, ['own'])).toEqual({
    dom: { className: 'a' },
    addOnProps: { writeTarget: 1, own: 2 },
  })
  vi.restoreAllMocks()
})

test.for(['100%', '200%'])(
  "a select's option keeps its label on one line beside an e-mail address, at %s",
  async (size) => {
    // At 200% everything sized in rem doubles while the page stays 320 pixels wide, which leaves
    // the label the least room.
    await resizePage(320)
    document.documentElement.style.fontSize = size
    onTestFinished(() => document.documentElement.removeAttribute('style'))
    await render(
      <Select defaultOpen>
        <SelectTrigger aria-label="Who can open it" width="xs" />
        <SelectContent>
          <SelectItem value="me" meta="ada.king.lovelace@customers.northwind.example">
            Only me
          </SelectItem>
        </SelectContent>
      </Select>,
    )
    const text = document.createRange()
    text.selectNodeContents((await atRest(page.getByText('Only me'))).element())
    // A range over text gives one rectangle for each line that it covers, so a wrapped label would
    // give two.
    expect(text.getClientRects()).toHaveLength(1)
  },
)
