/*
 * Holds the parts that the screens share: the panel, its buttons, the line for a reason and the
 * hidden details. A button's press goes through `reported`, so a failing action is told in a
 * notice and the button itself learns nothing of the outcome.
 */
import { ownLook } from '@quendal/auth/welcome'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { Collapsible } from 'radix-ui'
import { ErrorLine } from '../error-line'
import { AuthScreen, type AuthScreenProps, CENTRED_IN_PANE } from '../pieces/auth-screen'
import { KitButton } from '../pieces/button'
import { KitText } from '../pieces/text'
import { reported } from '../reported'

/**
 * The defaults come before the spread, so a caller's `className` replaces the centring instead of
 * adding to it.
 */
export function ScreenPanel(props: AuthScreenProps) {
  return <AuthScreen icon={ownLook().icon} className={CENTRED_IN_PANE} {...props} />
}

interface ScreenButtonProps {
  id: string
  label: string
  action(): Promise<void>
  quiet?: boolean
  /** Gets the keyboard when the screen appears. */
  autoFocus?: boolean
}

export function ScreenButton({ id, label, action, quiet, autoFocus }: ScreenButtonProps) {
  return (
    <form
      id={id}
      className="window-no-drag flex"
      onSubmit={(event) => {
        // Without this the browser would submit the form and load the page anew, losing the
        // screen's state.
        event.preventDefault()
        // `reported` only builds the handler; the second call runs it.
        reported(action)()
      }}
    >
      <KitButton type="submit" variant={quiet ? 'secondary' : 'primary'} autoFocus={autoFocus} className="min-w-22">
        {label}
      </KitButton>
    </form>
  )
}

/**
 * Drawn for an empty reason too; whether that shows anything is up to ErrorLine.
 */
export function ReasonLine({ reason }: { reason: string }) {
  return (
    <ErrorLine id="reason" variant="body" selectable>
      {reason}
    </ErrorLine>
  )
}

/** Shows the failure's own words when asked. Most people have no use for them, but support asks for them first. */
export function DetailsDisclosure({ detail }: { detail: string }) {
  if (!detail) return null
  // The content is mounted even while closed, so the closed state needs its own class to hide it.
  // The detail is rendered as a text child, so markup in it stays plain text.
  return (
    <Collapsible.Root className="flex flex-col items-center gap-1.5">
      <Collapsible.Trigger asChild>
        <KitButton data-action="details" variant="plain" size="sm" className="group gap-1 text-label-secondary">
          Details
          <ChevronDownGlyph className="-mr-0.5 group-aria-expanded:rotate-180" />
        </KitButton>
      </Collapsible.Trigger>
      <Collapsible.Content
        forceMount
        data-slot="collapsible-content"
        className="orvek-collapsible-content data-[state=closed]:hidden"
      >
        <KitText
          id="detail"
          as="p"
          variant="caption"
          tone="secondary"
          mono
          selectable
          className="wrap-anywhere text-center"
        >
          {detail}
        </KitText>
      </Collapsible.Content>
    </Collapsible.Root>
  )
}
