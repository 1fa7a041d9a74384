// The footer's labelled buttons: the primary, and the decision that takes its place.

import { flag } from '@quendal/design-system/attributes'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { isNewTabClick } from '@quendal/design-system/menu-parts/select'
import { runReported } from '@quendal/design-system/press/run-reported'
import { openWindow } from '@quendal/kit/outbound'
import type { MouseEvent } from 'react'
import { addressOf } from '../address'
import { usePeekContext } from '../card/contexts'
import { PageLink } from '../links'
import { OpenControl } from './open-control'

interface PeekAction {
  readonly label: string
  onClick?(): unknown
  readonly disabled?: boolean
  /**
   * The primary and the decision also refuse presses while this is set.
   */
  readonly busy?: boolean
  readonly title?: string
}

export interface PeekPrimary extends PeekAction {
  readonly href?: string
}

export interface PeekDecision {
  readonly yes: PeekAction
  readonly no: PeekAction
  readonly reviewHref?: string
}

/** It is drawn as the Open control, which offers a new tab itself. */
export const isOpenPrimary = (primary: PeekPrimary | undefined): boolean => primary?.label === 'Open'

function ActionButton({ action, disabled, ...props }: ButtonProps & { action: PeekAction }) {
  function press(event: MouseEvent) {
    // The press ends here, so that click handlers on React ancestors, such as a row around the
    // card, do not run as well.
    event.stopPropagation()
    return action.onClick?.()
  }
  return (
    <Button title={action.title} busy={action.busy} disabled={disabled || action.disabled} onClick={press} {...props}>
      {action.label}
    </Button>
  )
}

export function Primary({
  primary,
  openHref,
  fills,
}: {
  primary: PeekPrimary
  openHref: string | undefined
  fills: boolean
}) {
  const { loading } = usePeekContext()
  const disabled = loading || primary.disabled || primary.busy
  const href = addressOf(primary.href)
  const { onClick } = primary
  const box = { className: 'orvek-peek-primary', 'data-fills': flag(fills) }

  // The label alone decides this. The primary's handler becomes onOpenWindow, which the control
  // prefers to an address, and the footer's openHref goes before the primary's own: with /a and /b
  // the control gets /a.
  if (isOpenPrimary(primary)) {
    return (
      <span {...box} data-orvek-peek-open="" title={primary.title}>
        <OpenControl ways={{ onOpenWindow: onClick, href: openHref ?? href }} disabled={disabled} />
      </span>
    )
  }
  // A link cannot be disabled, so a primary that has an address is still drawn as a button while
  // the card loads or the primary is busy or disabled.
  if (!href || disabled) return <ActionButton {...box} variant="primary" action={primary} disabled={disabled} />

  function follow(event: MouseEvent) {
    event.stopPropagation()
    // Without a handler the link is simply followed. With one, a new-tab click is still left to
    // the browser and the handler does not run; on a plain click the handler runs in place of the
    // navigation.
    if (!onClick || isNewTabClick(event)) return
    event.preventDefault()
    runReported(onClick)
  }
  // A host's link takes a class and no attributes, so the class brings the whole look.
  return (
    <span {...box} title={primary.title}>
      <PageLink href={href} className="orvek-control orvek-control-button orvek-peek-primary-link" onClick={follow}>
        <span className="orvek-control-button-label">{primary.label}</span>
      </PageLink>
    </span>
  )
}

export function Decision({ decide: { yes, no, reviewHref } }: { decide: PeekDecision }) {
  const { loading } = usePeekContext()
  // One busy answer blocks both, so the opposite answer cannot be given while the first is under
  // way. Review is not passed this flag and can be pressed meanwhile.
  const disabled = loading || yes.busy || no.busy
  const review = addressOf(reviewHref)
  return (
    <>
      {review && <ActionButton variant="quiet" action={{ label: 'Review', onClick: () => void openWindow(review) }} />}
      <ActionButton variant="danger" action={no} disabled={disabled} />
      <ActionButton variant="primary" action={yes} disabled={disabled} />
    </>
  )
}
