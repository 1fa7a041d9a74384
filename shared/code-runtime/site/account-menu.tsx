/*
 * Draws the account menu of a signed-in viewer: a round portrait that opens links to the account
 * and home, then the sign-out item. The viewer and account records come from the site data and may
 * lack any field, so each link appears only if its address passes the check. Signing out goes
 * through the runner in `SiteActionsContext`, and `SignOutItem` keeps the progress and the error
 * of that call in its own state.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { TriangleAlertGlyph, UserGlyph } from '@quendal/icons/glyphs'
import { messageOf } from '@quendal/kit/message-of'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { useContext, useState } from 'react'
import { isSafeAddress, SIGN_OUT_ACTION } from '../stored-page'
import { Island, type IslandProps } from './island'
import { SiteActionsContext, type SiteValue, useAccount, useViewer } from './site-data'

interface AccountMenuProps extends IslandProps {
  label?: string
}

/** The signed-in person's menu; nothing for anyone else. */
export function AccountMenu({ className, label: given }: AccountMenuProps) {
  const viewer = useViewer()
  const account = useAccount()
  if (viewer?.signedIn !== true) return null
  const label = stringOrEmpty(given) || 'Your account'
  // The account's address is tried first, then the viewer's. If neither passes, `find` gives
  // undefined and the item is left out.
  const accountHref = [account.accountHref, viewer.accountHref].find(isSafeAddress)
  // Address and label come from the same record, so they can't be mixed. An account with a usable
  // `homeHref` but no `homeLabel` shows no home item, even if the viewer has both.
  const { homeHref, homeLabel } = isSafeAddress(account.homeHref) ? account : viewer
  return (
    <Island mark="account-menu" className={className}>
      <DropdownMenu>
        <DropdownMenuTrigger
          aria-label={label}
          className="flex size-9 items-center justify-center overflow-hidden rounded-full bg-muted text-body"
        >
          <Portrait viewer={viewer} />
        </DropdownMenuTrigger>
        <DropdownMenuContent align="end" aria-label={label}>
          <DropdownMenuLabel>{viewer.email || viewer.firstName || 'Signed in'}</DropdownMenuLabel>
          {accountHref && (
            <DropdownMenuItem asChild>
              <a href={accountHref}>Account</a>
            </DropdownMenuItem>
          )}
          {isSafeAddress(homeHref) && stringOrEmpty(homeLabel) && (
            <DropdownMenuItem asChild>
              <a href={homeHref} data-site-account-home="">
                {homeLabel}
              </a>
            </DropdownMenuItem>
          )}
          <SignOutItem />
        </DropdownMenuContent>
      </DropdownMenu>
    </Island>
  )
}

function Portrait({ viewer: { avatarUrl, firstName, email } }: { viewer: SiteValue }) {
  // Only an absolute https address is drawn as a picture. An http one falls through to the
  // initial.
  if (/^https:\/\//i.test(stringOrEmpty(avatarUrl))) {
    return <img src={avatarUrl} alt="" referrerPolicy="no-referrer" className="size-full object-cover" />
  }
  // Destructuring a string takes its first code point, so a character made of two UTF-16 units
  // isn't cut in half. An empty string gives undefined, which leads to the glyph.
  const [initial] = stringOrEmpty(firstName) || stringOrEmpty(email)
  return initial ? <span aria-hidden>{initial.toUpperCase()}</span> : <UserGlyph size={18} />
}

function SignOutItem() {
  const runAction = useContext(SiteActionsContext)
  const [state, setState] = useState<{ working: boolean; error?: string }>({ working: false })

  async function signOut() {
    // This also drops the error of an earlier try, and disables the item until the answer is in.
    setState({ working: true })
    try {
      // Thrown inside the `try`, so a page without a runner shows its message the same way as a
      // runner that rejects.
      if (!runAction) throw new Error('Sign out is not connected on this page.')
      const answer = await runAction(SIGN_OUT_ACTION, {})
      // After a success the page is about to go.
      if (!answer.ok) setState({ working: false, error: answer.error })
    } catch (failure) {
      setState({ working: false, error: messageOf(failure) })
    }
  }

  return (
    <DropdownMenuItem
      disabled={state.working}
      onSelect={(event) => {
        // The menu stays, to say how it went.
        event.preventDefault()
        // Nobody waits for this promise; `signOut` catches failures of the action itself and puts
        // them in the state.
        void signOut()
      }}
    >
      <span>
        Sign out
        {state.error && (
          <span role="alert" className="flex items-center gap-1 text-footnote">
            <TriangleAlertGlyph size={12} />
            {state.error}
          </span>
        )}
      </span>
    </DropdownMenuItem>
  )
}
