import { recordOf } from '@quendal/data/stored-values'

export const PART_FAILED_SENTENCE =
  'This part of your page could not load right now. Everything else here is up to date.'

interface Named {
  readonly client: string
  readonly title: string
}

/** A persona is a made-up client, as whom the company looks at its own portal. It has no name to greet. */
export const portalHeading = (viewer: { readonly persona?: unknown }, { client, title }: Named) =>
  viewer.persona ? { heading: title, subtitle: null } : { heading: client, subtitle: title }

interface SignInWays {
  readonly password: boolean
  readonly google: boolean
  readonly selfSignup: boolean
}

export function signInWays(access: unknown): SignInWays {
  const { password, google, self_signup } = recordOf(access)
  const given = (way: unknown, fallback: boolean) => (typeof way === 'boolean' ? way : fallback)
  return { password: given(password, true), google: given(google, false), selfSignup: given(self_signup, false) }
}
