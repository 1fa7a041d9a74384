import { button, click, named, pressTo, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AssistPeekCard, type AssistPeekCardProps, AssistPeekHover, AssistTray, type AssistTrayProps } from '.'

const MENU = [{ items: [{ key: 'hour', label: 'In an hour', onSelect: () => {} }] }]

const Card = (props: Partial<AssistPeekCardProps>) => (
  <AssistPeekCard title="Pay the invoice" explainer="Opens it." primary={{ label: 'Pay' }} later={MENU} {...props} />
)

test('a suggestion that this version cannot carry out says so', async () => {
  const onNotNow = vi.fn()
  const { rerender } = await render(<Card explainer={null} onNotNow={onNotNow} />)
  await expect.element(page.getByText('Not available here')).toBeVisible()
  await expect.element(button('Pay')).toBeDisabled()
  await click(button('Not now'))
  expect(onNotNow).toHaveBeenCalledOnce()
  await rerender(<Card explainer={null} closeAs="none" layout="fixed" subject="invoice" certainty={0.816} />)
  await expect.element(page.getByText('Certainty: 82%')).toBeVisible()
  await expect.element(button('Pay')).toBeEnabled()
  expect(document.querySelector('strong')).toHaveTextContent('invoice')
  expect([button('Not now').query(), page.getByText('Not available here').query()]).toEqual([null, null])
})

const tray = (props: Partial<AssistTrayProps> = {}) => (
  <div className="flex justify-between pt-40">
    <button type="button">Elsewhere</button>
    <AssistTray count={1} quickQuiet={{ label: 'Quiet', onQuiet: () => {} }} {...props}>
      <Card />
    </AssistTray>
  </div>
)
const card = page.getByText('Pay the invoice')

test('the tray is opened by key, holds while its menus are used, and Escape closes one thing at a time', async () => {
  const onOpenChange = vi.fn()
  await render(tray({ onOpenChange }))
  await userEvent.keyboard('{Tab}')
  await pressTo('{Tab}', button('Show 1 assist'))
  await userEvent.keyboard('{Enter}')
  await expect.element(card).toBeVisible()
  await click(button('Later'))
  await click(page.getByRole('menuitem'))
  await expect.element(card).toBeVisible()
  await click(button('Later'))
  await expect.element(page.getByRole('menuitem')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('menuitem')).not.toBeInTheDocument()
  await expect.element(button('Later')).toHaveFocus()
  await pressTo('{Escape}', button('Show 1 assist'))
  await expect.element(card).not.toBeInTheDocument()

  await click(button('Show 1 assist'))
  await click(button('Elsewhere'))
  await expect.element(card).not.toBeInTheDocument()
  expect(onOpenChange.mock.calls.flat()).toEqual([true, false, true, false])
})

test('a tray that was shown by the pointer goes after it, also when a menu was open as it left', async () => {
  await render(tray())
  const root = document.querySelector('[data-orvek-assist-tray]') as HTMLElement
  // A real mouse would leave the menu too, and so close it.
  const enter = () => sendPointer(root, 'pointerover')
  const leave = () => sendPointer(root, 'pointerout', { relatedTarget: document.body })
  enter()
  await expect.element(card).toBeVisible()
  ;(button('Later').element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('menuitem')).toBeVisible()
  leave()
  await new Promise((resolve) => setTimeout(resolve, 400))
  await expect.element(card).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(card).not.toBeInTheDocument()
})

test('a suggestion that was pressed stays until it is closed', async () => {
  const onRow = vi.fn()
  const Row = 'div'
  await render(
    <Row onClick={onRow}>
      <AssistPeekHover
        label="Suggestion"
        presentation="float"
        side="bottom"
        trigger={<button type="button">Open</button>}
      >
        {(close) => <Card onNotNow={close} />}
      </AssistPeekHover>
      <button type="button">Elsewhere</button>
    </Row>,
  )
  const shown = named('dialog', 'Suggestion')
  await click(button('Open'))
  await click(card)
  await userEvent.hover(button('Elsewhere'))
  await new Promise((resolve) => setTimeout(resolve, 500))
  await expect.element(shown).toBeVisible()
  await pressTo('{Tab}', button('Not now'))
  await pressTo('{Escape}', button('Open'))
  await expect.element(shown).not.toBeInTheDocument()
  await click(button('Open'))
  await click(button('Not now'))
  await expect.element(shown).not.toBeInTheDocument()
  expect(onRow).not.toHaveBeenCalled()
})
