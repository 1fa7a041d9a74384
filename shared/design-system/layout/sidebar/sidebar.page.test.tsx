import { boxOf, button, click, pressTo } from '@quendal/design-system/layers/testing/hands'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { resizePage } from '../../../../tools/testing/page-size'
import {
  Sidebar,
  SidebarContent,
  SidebarInset,
  SidebarMenuButton,
  SidebarProvider,
  type SidebarProviderProps,
  SidebarRail,
  SidebarTrigger,
} from '.'

const frame = (props: SidebarProviderProps = {}) => (
  <SidebarProvider {...props}>
    <Sidebar>
      <SidebarContent>
        <SidebarMenuButton tooltip="Orders">Orders</SidebarMenuButton>
      </SidebarContent>
      <SidebarRail />
    </Sidebar>
    <SidebarInset>
      <SidebarTrigger />
      <div contentEditable suppressContentEditableWarning>
        Dear Ada
      </div>
    </SidebarInset>
  </SidebarProvider>
)

const orders = button('Orders')
const trigger = page.getByRole('button', { name: 'Toggle Sidebar' }).last()
const CONTROL_B = '{Control>}b{/Control}'

test('the column leaves the page, out of reach, and comes back by key, trigger and rail', async () => {
  const onOpenChange = vi.fn()
  await render(frame({ onOpenChange }))
  await pressTo('{Tab}', orders)
  await userEvent.keyboard('b{Shift>}{Control>}B{/Control}{/Shift}')
  expect(onOpenChange).not.toHaveBeenCalled()
  await pressTo(CONTROL_B, trigger)
  expect(document.querySelector('[data-slot=sidebar-inner]')).toHaveAttribute('inert')
  await expect.poll(() => boxOf(page.getByRole('main')).left).toBe(0)

  await click(page.getByRole('button', { name: 'Toggle Sidebar' }).first())
  await click(orders)
  await click(trigger)
  await userEvent.keyboard('{Enter}')
  expect(onOpenChange.mock.calls.flat()).toEqual([false, true, false, true])
})

test('the key stays with a text that makes it bold', async () => {
  const onOpenChange = vi.fn()
  await render(frame({ onOpenChange }))
  await page.getByText('Dear Ada').click()
  await userEvent.keyboard(CONTROL_B)
  expect(onOpenChange).not.toHaveBeenCalled()
})

test('a phone shows it as a sheet, which the same key closes', async () => {
  await resizePage(500)
  const onOpenChange = vi.fn()
  await render(frame({ onOpenChange }))
  expect(orders.query()).toBeNull()
  await trigger.click()
  await expect.element(page.getByRole('dialog', { name: 'Sidebar' })).toBeVisible()
  expect(await accessibilityProblems(page.getByRole('dialog').element())).toEqual([])
  await click(orders)
  await userEvent.keyboard(CONTROL_B)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(onOpenChange).not.toHaveBeenCalled()
})
