/*
 * Runs JSON fences and structured values in a real browser page, through arriving, editing,
 * rewriting and switching views. Most tests render a text, press buttons by their accessible names
 * and render again with a changed text or state, as happens when an answer streams in. Views and
 * code may appear a little later than the render, so most checks poll or wait.
 */
import { StreamingContext } from '@quendal/rich-content/contexts'
import { KindlessStructuredBlock } from '@quendal/rich-content/renderer/views/structured/kindless-structured-block'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { registerKindHost } from '../../host'
import ChatMarkdown from '../../markdown/chat-markdown/chat-markdown'
import { freshHost } from '../../testing/fresh-host'
import ProseJsonFence from './prose-json-fence'
import { StructuredValueTabs } from './structured-value-tabs'

// Some tests register a host of their own, so each one starts from a new host.
beforeEach(freshHost)

/**
 * The id is beyond what a JavaScript number holds exactly, so a view that went through plain
 * parsing would show other digits.
 */
const ORDER = '{"id": 12345678901234567890, "lines": [{"sku": "kale"}]}'
/**
 * Exact, so that 'More' doesn't also match the card's 'More actions'.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })

/**
 * Stands for one answer. Rendering it again with other props keeps the component and its state, as
 * a growing answer does.
 */
const Answer = ({ text, arriving = false }: { text: string; arriving?: boolean }) => (
  <StreamingContext value={arriving}>
    <ProseJsonFence code={text} />
  </StreamingContext>
)

test('arriving JSON is a card, whose views wait until it is whole; then it is in the viewer', async () => {
  // The first 30 characters end just after the quote that opens "lines", with the outer bracket
  // still open.
  const { container, rerender } = await render(<Answer arriving text={ORDER.slice(0, 30)} />)
  await expect.element(button('Tree view')).toBeDisabled()
  // Still marked as arriving, but all brackets have closed, and that is enough for the views to
  // open.
  await rerender(<Answer arriving text={ORDER} />)
  await button('Tree view').click()
  await expect.element(button('Tree view')).toHaveAttribute('aria-pressed', 'true')
  await expect.element(button('Copy JSON')).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])
  // Now the answer is over, and the digits must come through into the viewer.
  await rerender(<Answer text={ORDER} />)
  await expect
    .poll(() => container.querySelector('[data-orvek-json-code]')?.textContent)
    .toContain('12345678901234567890')
})

test('the page keeps its height when JSON on one line has arrived, with its language and without', async () => {
  registerKindHost({ unifiedBlocks: true })
  const lines = Array.from({ length: 6 }, (_, count) => ({ sku: 'kale', count }))
  // A fence that names no language has to be recognised by its content, and must not jump either.
  for (const language of ['json', '']) {
    const answer = (text: string, streaming: boolean) => (
      <ChatMarkdown withoutHost streaming={streaming}>{`\`\`\`${language}\n${text}`}</ChatMarkdown>
    )
    const text = JSON.stringify({ lines })
    // Sixty characters reach to the comma after the second object, so the code already has
    // something to show.
    const { container, rerender, unmount } = await render(answer(text.slice(0, 60), true))
    const code = () => container.querySelector('[data-orvek-json-code]')
    await expect.poll(() => code()?.textContent).toContain('kale')
    await rerender(answer(text, true))
    // The 5 is the last object's count and stands nowhere else in the text, so seeing it means
    // that the whole text is drawn.
    await expect.poll(() => code()?.textContent).toContain('5')
    // Measured before the closing fence arrives, with the answer still streaming.
    const arrived = container.getBoundingClientRect().height
    await rerender(answer(`${text}\n\`\`\``, false))
    // Waits for the finished block's menu button, or the height might be read before the change is
    // drawn.
    await expect.element(button('More')).toBeVisible()
    // Equal to the pixel: any difference would move the text below while somebody reads it.
    expect(container.getBoundingClientRect().height).toBe(arrived)
    // Takes the first page down, so that the next round finds one code block and one button.
    await unmount()
  }
})

test('what is half typed into an arriving card stays, and its views wait for the rest', async () => {
  await render(<Answer arriving text={ORDER} />)
  await button('Edit code').click()
  const editor = page.getByRole('textbox', { name: 'Edit json code' })
  // Half a member is no JSON, so the views must close, yet the typed text must not give way to the
  // text that came.
  await editor.fill('{"id": ')
  await expect.element(button('Tree view')).toBeDisabled()
  await expect.element(editor).toHaveValue('{"id": ')
  // Once the edit parses, the tree opens on it and not on the arriving text.
  await editor.fill('{"id": 1}')
  await button('Tree view').click()
  await expect.element(page.getByText('"id":')).toBeVisible()
})

test('the source is written in another form, until the answer changes', async () => {
  registerKindHost({ unifiedBlocks: true })
  const { container, rerender } = await render(<Answer text={ORDER} />)
  const code = () => container.querySelector('[data-orvek-json-code]')?.textContent
  await expect.poll(code).toContain('kale')
  await button('More').click()
  // The text is in this form as it came, so its entry has nothing to do.
  await expect.element(button('Compact source')).toBeDisabled()
  // Changes the text in force, which the next opening of the menu shows by disabling this entry
  // instead.
  await button('Minified source').click()
  await button('More').click()
  await expect.element(button('Minified source')).toBeDisabled()
  // A new answer must win over the rewritten text, or the reader would go on seeing "kale".
  await rerender(<Answer text={ORDER.replace('kale', 'leek')} />)
  await expect.poll(code).toContain('leek')
  // Going back to the first text must not bring the minified one back with it.
  await rerender(<Answer text={ORDER} />)
  await expect.element(button('Compact source')).toBeDisabled()
})

test('a schema shows its fields, folds them, and says what providers make of it', async () => {
  // A mock in place of the provider check, so that the test can tell when it is called.
  const check = vi.fn(async () => ({
    findings: [{ provider: 'openai', severity: 'warning', message: 'Closed', path: '#' }],
  }))
  registerKindHost({ app: { useCheckOutputSchema: () => check } })
  const schema = {
    type: 'object',
    required: ['buyer'],
    properties: { buyer: { type: 'object', properties: { name: { type: 'string' } } } },
  }
  const text = JSON.stringify(schema)
  const { container, rerender } = await render(<Answer arriving text={text} />)
  await button('Schema view').click()
  await expect.element(page.getByText('OpenAI: waiting')).toBeVisible()
  // The schema is whole already but the answer is still arriving, and providers aren't asked until
  // it ends.
  expect(check).not.toHaveBeenCalled()
  // The fields are buyer and name; the objects are the root and buyer; name lies two levels down.
  await expect.element(page.getByText(/^2 fields · 2 objects · depth 2/)).toBeVisible()
  await button('Collapse all').click()
  // Folding leaves the top field alone. Its name and type run together because textContent puts
  // nothing between elements.
  expect([...container.querySelectorAll('[data-schema-field]')].map(({ textContent }) => textContent)).toEqual([
    'buyerobject',
  ])
  await rerender(<Answer text={text} />)
})

test('a value opens as JSON, and shows what is wrong with it', async () => {
  const problem = { code: 'unknown_keys', message: 'One key too many', path: 'items.0', severity: 'warning' } as const
  const { container } = await render(
    <StructuredValueTabs value={{ order_items: [1] }} problems={[problem]}>
      The usual view
    </StructuredValueTabs>,
  )
  await button('View 1 problem').click()
  // The code and the place of the problem are shown together, joined by an at sign.
  await expect.element(page.getByText('unknown_keys @ items.0')).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])
  await button('View JSON').click()
  // The JSON view labels the member in words, made from order_items.
  await expect.element(page.getByText('Order items')).toBeVisible()
  await button('More').click()
  // The way back is an entry of the menu, so the menu has to be opened first.
  await button('Back to preview').click()
  await expect.element(page.getByText('The usual view')).toBeVisible()
})

test('an id too long for a number keeps its digits, among the fields and as JSON', async () => {
  // A margin at the top of the page would make the engine drop the press.
  const { container } = await render(<KindlessStructuredBlock className="p-3" content={ORDER} />)
  await expect.element(page.getByText(/12345678901234567890/)).toBeVisible()
  await button('View JSON').click()
  // The pattern lets quotes, colons and spaces stand between name and digits, but no quote after
  // them. The id must show as a number and not as a text.
  await expect
    .poll(() => container.querySelector('[data-structured-json]')?.textContent)
    .toMatch(/id[": ]*12345678901234567890(?!")/)
})

test('a list of problems that empties while it is open gives way to the value', async () => {
  // Has no path, unlike the problem above, so one without a place is covered too.
  const problem = { code: 'unknown_keys', message: 'One key too many', severity: 'warning' } as const
  const tabs = (problems: readonly (typeof problem)[]) => (
    <StructuredValueTabs value={{}} problems={problems}>
      The usual view
    </StructuredValueTabs>
  )
  const { rerender } = await render(tabs([problem]))
  await button('View 1 problem').click()
  // The open view has lost its content and its button. The value must show by itself, with no
  // further press.
  await rerender(tabs([]))
  await expect.element(page.getByText('The usual view')).toBeVisible()
})
