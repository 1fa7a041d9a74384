import type { PlatformAddresses } from './addresses'
import { type Outside, openOutside } from './safety'

const PATHS = { sign_up: '/sign-up', forgot_password: '/forgot-password', help: '/help' } as const

export interface WebPagesHost {
  readonly layer: Outside
  readonly addresses: PlatformAddresses
}

/** Opens a page of the platform's web site in the system browser. */
export function openWebPage({ layer, addresses }: WebPagesHost, name: keyof typeof PATHS): void {
  openOutside(layer, addresses.web + PATHS[name])
}
