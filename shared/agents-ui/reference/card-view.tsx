/*
 * Draws a named thing as a card that can be pressed, with a preview while the pointer or the
 * keyboard rests on it. The caller passes a view with the state, the texts and the ways to open
 * it; the noun gives the look. From these the card derives one opening, which the name and the
 * preview's button share, so both act alike. Whether the preview is wanted is kept in state, while
 * whether there is anything to show is worked out on each render.
 */
import { HoverCardContent, HoverCardTrigger } from '@quendal/design-system/hover-card'
import { HoverCardRoot } from '@quendal/design-system/hover-card/root'
import { Spinner } from '@quendal/design-system/spinner'
import { ArrowRightGlyph, ExternalLinkGlyph } from '@quendal/icons/glyphs'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import { type MouseEvent, type ReactNode, useEffect, useState } from 'react'
import { edgeOf, IdentityTile, type ReferenceIdentity, useReferenceIdentity, washOf } from './identity'

export interface ReferenceView {
  /**
   * Only "missing" and "loading" change how the card behaves; "ready" and "fallback" are drawn
   * alike and differ just in the data attribute.
   */
  readonly status: 'loading' | 'missing' | 'ready' | 'fallback'
  readonly name: string
  readonly description: string | null
  /** It is archived. */
  readonly trashed: boolean
  /** Drawn after the card. */
  readonly portal?: ReactNode
  /**
   * Gives the preview a link of its own, but doesn't make the card itself pressable.
   */
  readonly newTabHref: string | null
  /** The name of what opens it. */
  readonly openTitle?: string
  /**
   * Without navigate, a plain click is left to the browser, which follows the address.
   */
  readonly href?: string
  /** The application's own way to the address. */
  navigate?(href: string): unknown
  /**
   * Takes precedence over href and navigate when more than one is given.
   */
  onOpen?(): unknown
  readonly openLabel?: string
  /**
   * The label is also the React key in the preview, so labels must differ within one view.
   */
  readonly facts?: readonly { readonly label: string; readonly value: string }[]
}

const OPEN_DELAY_MS = 300
/**
 * Leaves the pointer time to cross the gap between the card and the panel.
 */
const CLOSE_DELAY_MS = 150
const MARGIN_PX = 8

/** Only the name is the link, so that it is read out alone, but the whole card can be pressed. */
const COVERS_CARD =
  'text-start no-underline outline-none after:absolute after:inset-0 after:rounded-[inherit] focus-visible:after:outline-2 focus-visible:after:outline-ring'
const CARD_TILE_PX = 36
const PREVIEW_TILE_PX = 40

/**
 * The first state that applies wins. With the label "Task" and a description "Draft", an archived
 * record reads "Task · archived", and a missing one never shows its description.
 */
function lineOf({ status, trashed, description }: ReferenceView, label: string): string {
  if (status === 'missing') return `${label} · not available to you`
  if (trashed) return `${label} · archived`
  return description ? `${label} · ${description}` : label
}

interface Opening {
  readonly href?: string
  readonly title: string
  press(event: MouseEvent): void
}

/** A link where there is an address, a button where there is only something to run. */
function Opener({ href, title, press, className, style, children, ...props }: Opening & OpenerLook) {
  // The title becomes the accessible name in place of the visible text. The button has an explicit
  // type because a button inside a form would otherwise submit it.
  return href ? (
    <a {...props} href={href} className={className} style={style} aria-label={title} onClick={press}>
      {children}
    </a>
  ) : (
    <button type="button" {...props} {...{ className, style }} aria-label={title} onClick={press}>
      {children}
    </button>
  )
}

interface OpenerLook {
  className?: string
  style?: React.CSSProperties
  children: ReactNode
}

interface PreviewProps {
  view: ReferenceView
  identity: ReferenceIdentity
  opening: Opening | undefined
  onClose(): void
}

/**
 * Shows a section only if it has content: the text and facts, then the footer with the new tab and
 * the opening. The new-tab link has to close the panel itself, whereas the opening does so in its
 * press.
 */
function Preview({ view, identity, opening, onClose }: PreviewProps) {
  const { name, description, facts = [], newTabHref, openLabel = 'Open' } = view
  const { color, label } = identity
  // The panel doesn't move with the card, so it closes when the page scrolls.
  useEffect(() => {
    // Scroll events of inner elements don't bubble, so the window hears them only in the capture
    // phase.
    window.addEventListener('scroll', onClose, { capture: true, passive: true })
    // Removal must name the same function and the same capture flag, or the listener would stay.
    return () => window.removeEventListener('scroll', onClose, { capture: true })
  }, [onClose])
  return (
    <>
      <div className="flex items-center gap-3 p-3" style={{ background: washOf(color, 18, 4) }}>
        <IdentityTile {...identity} size={PREVIEW_TILE_PX} />
        <div className="min-w-0">
          <div className="text-callout text-muted-foreground">{label}</div>
          <div className="line-clamp-2 text-headline">{name}</div>
        </div>
      </div>
      {(description || facts.length > 0) && (
        <div className="flex flex-col gap-2 p-3 text-callout">
          {description && <p className="line-clamp-5">{description}</p>}
          {facts.length > 0 && (
            <dl className="grid grid-cols-[auto_1fr] gap-x-3 gap-y-1">
              {facts.map((fact) => (
                <div key={fact.label} className="contents">
                  <dt className="text-muted-foreground">{fact.label}</dt>
                  <dd className="min-w-0">{fact.value}</dd>
                </div>
              ))}
            </dl>
          )}
        </div>
      )}
      {(opening || newTabHref) && (
        <div className="flex items-center justify-end gap-2 border-border border-t p-2 text-callout">
          {newTabHref && (
            <WebPageLink
              href={newTabHref}
              className="focus-ring inline-flex min-h-7 items-center gap-1 rounded-md px-2 hover:bg-accent"
              onClick={onClose}
            >
              <ExternalLinkGlyph className="size-3.5" />
              New tab
            </WebPageLink>
          )}
          {opening && (
            <Opener
              {...opening}
              title={openLabel}
              className="focus-ring inline-flex min-h-7 items-center rounded-md border px-3 font-medium text-foreground hover:brightness-95"
              style={{ borderColor: color, background: edgeOf(color, 16) }}
            >
              {openLabel}
            </Opener>
          )}
        </div>
      )}
    </>
  )
}

interface ReferenceCardViewProps {
  noun: string
  view: ReferenceView
  fallbackIdentity?: Partial<ReferenceIdentity>
}

/** A thing that an agent names, with its look; more of it shows while the pointer or the keyboard rests on it. */
export function ReferenceCardView({ noun, view, fallbackIdentity }: ReferenceCardViewProps) {
  const identity = useReferenceIdentity(noun, fallbackIdentity)
  const [isOpen, setOpen] = useState(false)
  // React calls the outer function once and keeps the inner one, so close stays the same function
  // across renders and the preview's scroll listener isn't attached anew each time.
  const [close] = useState(() => () => setOpen(false))
  const { status, name, description, href, navigate, onOpen, newTabHref, facts = [] } = view
  const isMissing = status === 'missing'
  // A missing thing can't be opened, even if the view still carries an address or a handler.
  const opens = !isMissing && (href !== undefined || onOpen !== undefined)

  // Serves the link and the button, on the card and in the preview. It closes the preview first,
  // then runs the handler, leaves the click to the browser, or navigates inside the application.
  function press(event: MouseEvent): void {
    close()
    if (onOpen) {
      // The opener may be a link as well, and the browser would otherwise follow its address on
      // top of running the handler. Modifier keys make no difference here.
      event.preventDefault()
      onOpen()
      return
    }
    // Returning without preventing the default keeps the browser's own behaviour, so a Ctrl-click
    // on the link can still open a new tab.
    if (event.metaKey || event.ctrlKey || event.shiftKey || event.button === 1 || !navigate || !href) return
    event.preventDefault()
    navigate(href)
  }
  const opening = opens ? { href, title: view.openTitle || `Open ${name}`, press } : undefined
  // While loading there is no preview yet. A ready view with no way to open it, a null
  // description, no facts and no new-tab address has nothing to add to the card, so none opens.
  const hasPreview =
    !isMissing && status !== 'loading' && (opens || description !== null || facts.length > 0 || newTabHref !== null)

  const nameLook = `truncate text-headline ${isMissing ? 'text-muted-foreground' : 'text-foreground'}`
  // The card carries a tooltip only when it can't be opened; otherwise the opener's title names
  // the action.
  const card = (
    <div
      data-reference-status={status}
      title={opening ? undefined : isMissing ? `${name} is not available to you` : name}
      className="group relative flex w-full min-w-0 max-w-sm items-center gap-3 rounded-xl border p-2.5"
      style={{
        borderColor: edgeOf(identity.color, isMissing ? 14 : 28),
        background: washOf(identity.color, isMissing ? 5 : 15, 3),
      }}
    >
      <span className={isMissing ? 'inline-flex opacity-60' : 'inline-flex'}>
        <IdentityTile {...identity} size={CARD_TILE_PX} />
      </span>
      <span className="flex min-w-0 flex-1 flex-col">
        <span className="flex min-w-0 items-center gap-1.5">
          {opening ? (
            <Opener {...opening} className={`${nameLook} ${COVERS_CARD}`}>
              {name}
            </Opener>
          ) : (
            <span className={nameLook}>{name}</span>
          )}
          {status === 'loading' && <Spinner size="xs" tone="muted" />}
        </span>
        <span className="truncate text-callout text-muted-foreground">{lineOf(view, identity.label)}</span>
      </span>
      {opens && (
        <ArrowRightGlyph className="size-4 shrink-0 text-muted-foreground transition-transform group-hover:translate-x-0.5 motion-reduce:transition-none" />
      )}
    </div>
  )
  // The wish is passed on separately from the open state. If the pointer already rests on the card
  // while it loads, the wish is kept and the preview opens once there is something to show. The
  // portal stands outside the hover card, so closing the preview doesn't remove it.
  return (
    <>
      <HoverCardRoot
        open={isOpen && hasPreview}
        wished={isOpen}
        onWish={setOpen}
        onDismiss={close}
        openDelay={OPEN_DELAY_MS}
        closeDelay={CLOSE_DELAY_MS}
      >
        <HoverCardTrigger asChild opensByTap={false}>
          <div className="min-w-0 max-w-full">{card}</div>
        </HoverCardTrigger>
        <HoverCardContent
          align="start"
          sideOffset={MARGIN_PX}
          collisionPadding={MARGIN_PX}
          className="w-80 overflow-hidden p-0"
          aria-label={name}
        >
          <Preview {...{ view, identity, opening }} onClose={close} />
        </HoverCardContent>
      </HoverCardRoot>
      {view.portal}
    </>
  )
}
