import { XGlyph } from '@quendal/icons/glyphs'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { requiredElement } from '../required-element'
import { button, show } from '../testing/in-page'
import { KitButton, KitFileButton, KitIconButton, KitLinkButton, KitSpinner, KitText } from './'

test('a button is busy while its promise runs, takes no second press, and then shows how it ended', async () => {
  const work = Promise.withResolvers<void>()
  const onClick = vi.fn(() => work.promise)
  await show(
    <KitButton busyLabel="Saving" onClick={onClick}>
      Save
    </KitButton>,
  )
  await button('Save').click()
  await button('Saving').click()
  await expect.element(button('Saving')).toHaveAttribute('aria-busy', 'true')
  work.resolve()
  await expect.element(button('Save')).toHaveAttribute('data-phase', 'done')
  expect(onClick).toHaveBeenCalledOnce()
})

test('a button without a label for its work keeps its width and its name meanwhile', async () => {
  await show(<KitButton onClick={() => new Promise(() => {})}>Save</KitButton>)
  const { width } = button('Save').element().getBoundingClientRect()
  await button('Save').click()
  await expect.element(button('Save')).toHaveAttribute('aria-busy', 'true')
  expect(button('Save').element().getBoundingClientRect().width).toBe(width)
})

test('a switched-off button tells its reason to the keyboard; a busy one keeps its title', async () => {
  const off = (busy: boolean) => (
    <KitButton disabled busy={busy} busyLabel="" title="Nothing to send" aria-label="Send">
      Send
    </KitButton>
  )
  const { container, rerender } = await show(off(false))
  await expect.element(button('Send')).not.toHaveAttribute('title')
  await expect.poll(() => container.querySelector('[data-slot=icon-button-off][data-state]')).not.toBeNull()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Nothing to send')

  await rerender(off(true))
  await expect.element(button('Send')).toHaveAttribute('title', 'Nothing to send')
  expect({
    textContent: container.textContent,
    querySelector: container.querySelector('[data-slot=icon-button-off]'),
  }).toEqual({ textContent: '', querySelector: null })
})

test.for([
  [-1, 'Inbox'],
  [0, 'Inbox'],
  [99, 'Inbox, 99'],
  [100, 'Inbox, 99+'],
] as const)('an icon button with a badge of %i is named "%s"', async ([badge, name]) => {
  await show(<KitIconButton icon={<XGlyph />} label="Inbox" badge={badge} active />)
  await expect.element(button(name)).toHaveAttribute('aria-pressed', 'true')
})

test('a child can be the button, and keeps its own content', async () => {
  await show(
    <>
      <KitButton asChild icon={<XGlyph />}>
        <a href="#one">One</a>
      </KitButton>
      <KitLinkButton asChild>
        <a href="#two">Two</a>
      </KitLinkButton>
    </>,
  )
  const links = page.getByRole('link').elements()
  expect(links.map(({ dataset, innerHTML }) => [dataset.slot, innerHTML])).toEqual([
    ['button', 'One'],
    ['link-button', 'Two'],
  ])
})

test('a file button tells of each choice, the same file again too, and no empty one', async () => {
  const chosen: string[][] = []
  const { container } = await show(
    <KitFileButton onFiles={(files) => chosen.push(files.map(({ name }) => name))}>Attach</KitFileButton>,
  )
  const input = requiredElement<HTMLInputElement>(container, 'input')
  const openChooser = vi.spyOn(input, 'click').mockImplementation(() => {})
  await button('Attach').click()
  expect(openChooser).toHaveBeenCalledOnce()

  for (const names of [['a.txt'], ['a.txt'], []]) {
    const choice = new DataTransfer()
    for (const name of names) choice.items.add(new File([], name))
    input.files = choice.files
    input.dispatchEvent(new Event('change', { bubbles: true }))
    expect(input.value).toBe('')
  }
  expect(chosen).toEqual([['a.txt'], ['a.txt']])
})

test('only what is labelled or live is announced, and a given role wins', async () => {
  await show(
    <>
      <KitSpinner />
      <KitSpinner label="Loading" />
      <KitText live="assertive">Failed</KitText>
      <KitText live="polite" role="log">
        Saved
      </KitText>
    </>,
  )
  const counts = (['status', 'alert', 'log'] as const).map((role) => page.getByRole(role).elements().length)
  expect(counts).toEqual([1, 1, 1])
})
