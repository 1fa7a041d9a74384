import { readHostCapability } from '@quendal/rich-content/store'

const REGISTERED: unique symbol = Symbol.for('quendal.rich-content.block-registrations-ensured')
const slots = globalThis as { [REGISTERED]?: boolean }

/** Lets the host register its blocks, once in a page. Whoever looks a block up calls it first. */
export function ensureHostBlockRegistrations(): void {
  const register = readHostCapability('ensureBlockRegistrations')
  if (slots[REGISTERED] || !register) return
  slots[REGISTERED] = true
  register()
}
