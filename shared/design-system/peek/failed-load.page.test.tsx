/*
 * Checks in a browser that a part of the peek whose lazy load failed can still be opened by a
 * later press. Both mocks keep the real loader factories and only wrap the load they are given in
 * network.gate, which refuses and counts while network.down is set.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Peek, PeekPopover } from '.'

// An engine remembers an import that failed, so the loads are refused just before it. The loaders are the real ones.
const network = vi.hoisted(() => ({
  down: false,
  refusals: 0,
  gate<Loaded>(load: () => Promise<Loaded>) {
    return async () => {
      // The flag is read at the time of the call and not when the load is wrapped, so one loader
      // can first fail and then succeed.
      if (!network.down) return load()
      network.refusals++
      throw new TypeError('Importing a module script failed.')
    }
  },
}))

// Vitest lifts this call above the imports, so the network object it uses has to come from
// vi.hoisted.
vi.mock(import('@quendal/design-system/deferred-face/loader'), async (original) => {
  const real = await original()
  const createDeferredLoader: typeof real.createDeferredLoader = (load) => real.createDeferredLoader(network.gate(load))
  return { ...real, createDeferredLoader }
})

vi.mock(import('@quendal/kit/lazy'), async (original) => {
  const real = await original()
  const clientLazy: typeof real.clientLazy = (load, options) => real.clientLazy(network.gate(load), options)
  return { ...real, clientLazy }
})

const card = (
  <Peek
    record={{ id: '1', kind: 'Contact', title: 'Mara', copyData: false, primary: { label: 'Open', href: '/mara' } }}
  />
)
const sheet = (
  <PeekPopover presentation="sheet" trigger={<button type="button">Name</button>}>
    {card}
  </PeekPopover>
)

test.for([
  { part: 'sheet', drawn: sheet, name: 'Name', role: 'dialog' },
  { part: 'Open menu', drawn: card, name: 'More ways to open', role: 'menu' },
] as const)(
  'when the $part fails to load, its trigger stays and the next press opens it',
  async ({ drawn, name, role }) => {
    heardConsole()
    // Both cases share this object. Without the reset, refusals left by the first would satisfy
    // the poll of the second.
    Object.assign(network, { down: true, refusals: 0 })
    await render(drawn)
    const trigger = page.getByRole('button', { name })
    await trigger.click()
    // Until a refusal is counted, the checks below could pass merely because no load had been
    // tried yet.
    await expect.poll(() => network.refusals).toBeGreaterThan(0)
    await expect.element(trigger).toBeEnabled()
    expect(page.getByRole(role).query()).toBeNull()

    network.down = false
    await trigger.click()
    await expect.element(page.getByRole(role)).toBeVisible()
  },
)
