/*
 * Turns a card's action into one button, or into nothing when there is no action. The look is
 * chosen first, then the element: a link if there is an address, otherwise a button that calls
 * `onSelect`.
 */
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { HostLink } from '@quendal/design-system/links'
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { ArrowRightGlyph, PlusGlyph } from '@quendal/icons/glyphs'
import type { SummaryCardAction } from './card-state'

interface ActionButtonProps {
  action: SummaryCardAction | undefined
  /** The words on the button that invites to the first entry. */
  invitation?: string | true
}

export function ActionButton({ action, invitation }: ActionButtonProps) {
  if (!action) return null
  const { label, href, onSelect, door, icon, iconOnly } = action
  const words = typeof invitation === 'string' ? invitation : label
  // A door or an invitation keeps its words even if the action asks for an icon alone.
  const isIcon = Boolean(iconOnly) && !door && !invitation
  // The door is tested first, so its arrow wins over an invitation, and the action's own icon is
  // used only in the quiet look.
  const look: ButtonProps = door
    ? { iconEnd: <ArrowRightGlyph className="rtl:-scale-x-100" /> }
    : invitation
      ? {}
      : { variant: 'quiet', icon: icon ?? (isIcon ? <PlusGlyph /> : undefined) }
  // Without visible words, the label must name the button for screen readers.
  const props = {
    ...look,
    'aria-label': isIcon ? label : undefined,
    'data-summary-card-action': '',
    'data-summary-card-door': door ? '' : undefined,
  }
  const face = isIcon ? undefined : words
  const button = href ? (
    <Button {...props} asChild>
      <HostLink href={href}>{face}</HostLink>
    </Button>
  ) : (
    <Button {...props} onClick={() => onSelect?.()}>
      {face}
    </Button>
  )
  if (!isIcon) return button
  return (
    <Tooltip>
      <TooltipTrigger asChild>{button}</TooltipTrigger>
      <TooltipContent>{label}</TooltipContent>
    </Tooltip>
  )
}
