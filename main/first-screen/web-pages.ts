import { openOutside } from '../safety'
import type { Services } from '../services'

const PATHS = { sign_up: '/sign-up', forgot_password: '/forgot-password', help: '/help' } as const

/** Opens a page of the platform's web site in the system browser. */
export function openWebPage(
  { layer, addresses }: Pick<Services, 'layer' | 'addresses'>,
  name: keyof typeof PATHS,
): void {
  openOutside(layer.app, addresses.web + PATHS[name])
}
