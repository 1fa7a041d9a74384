import type { App } from '@quendal/window-layer/port'
import type { PlatformAddresses } from './addresses'
import { openOutside } from './safety'

const PATHS = { sign_up: '/sign-up', forgot_password: '/forgot-password', help: '/help' } as const

export interface WebPagesHost {
  readonly layer: { readonly app: App }
  readonly addresses: PlatformAddresses
}

/** Opens a page of the platform's web site in the system browser. */
export function openWebPage({ layer, addresses }: WebPagesHost, name: keyof typeof PATHS): void {
  openOutside(layer.app, addresses.web + PATHS[name])
}
