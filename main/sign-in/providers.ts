/** The web site's ways in besides a password, in the order of their buttons. */
export const SIGN_IN_PROVIDERS = [
  { id: 'google', label: 'Continue with Google' },
  { id: 'apple', label: 'Continue with Apple' },
  { id: 'github', label: 'Continue with GitHub' },
] as const

export type ProviderId = (typeof SIGN_IN_PROVIDERS)[number]['id']

export function isProviderId(value: unknown): value is ProviderId {
  return SIGN_IN_PROVIDERS.some(({ id }) => id === value)
}
