/*
 * Draws two account islands from the site data: who is signed in with a link to their profile, and
 * a link to sign in. Each reads its addresses from `useAccount` and tests them before one reaches
 * an `href`. The profile falls back to the settings page of the web app, while the sign-in link
 * has no fallback and disappears.
 */
import { buttonVariants } from '@quendal/design-system/button'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { settings } from '@quendal/settings'
import { isSafeAddress } from '../stored-page'
import { Island, type IslandProps } from './island'
import { useAccount, useViewer } from './site-data'

export function AccountProfile({ className }: IslandProps) {
  const viewer = useViewer()
  const { profileHref } = useAccount()
  if (viewer?.signedIn !== true) return null
  // The email wins over the first name. With neither, the paragraph is left out and the link still
  // stands.
  const person = stringOrEmpty(viewer.email) || stringOrEmpty(viewer.firstName)
  return (
    <Island mark="account-profile" className={className}>
      {person && <p>{person}</p>}
      <a href={isSafeAddress(profileHref) ? profileHref : `${settings.web}/user-settings`} className="underline">
        Profile and settings
      </a>
    </Island>
  )
}

export function SignIn({ className }: IslandProps) {
  const { signInHref } = useAccount()
  if (!isSafeAddress(signInHref)) return null
  return (
    <Island mark="sign-in" className={className}>
      <a href={signInHref} className={buttonVariants({ variant: 'primary' })}>
        Sign in
      </a>
    </Island>
  )
}
