import type { TellParent } from './tell-parent'

/** Tells which sites the framed page wanted something from, and was not allowed to ask. */
export function tellBlocked(tell: TellParent, blockedMessage: string): void {
  addEventListener('securitypolicyviolation', ({ blockedURI }) => {
    const site = URL.parse(blockedURI)?.origin
    if (site?.startsWith('http')) tell({ type: blockedMessage, site })
  })
}
