import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import type { MouseEvent } from 'react'
import { usePeekContext } from '../card/contexts'
import { glyphElement } from '../pieces/glyph'
import type { ResolvedDoor } from './take-doors'

const LINK_CLASS = 'orvek-control orvek-control-button orvek-peek-door'

/** A quiet glyph button that is off while its card loads. Its press does not reach what lies under the card. */
export function QuietDoor({ label, disabled, onClick, ...props }: ButtonProps & { label: string }) {
  const { loading } = usePeekContext()
  function press(event: MouseEvent<HTMLButtonElement>) {
    event.stopPropagation()
    return onClick?.(event)
  }
  return (
    <Button
      variant="quiet"
      className="orvek-peek-door"
      aria-label={label}
      title={label}
      disabled={loading || disabled}
      {...props}
      onClick={press}
    />
  )
}

/** A door of a footer or a row: a link when it has an address to follow now, else a button. */
export function PeekDoorButton({
  door: { icon, label, href, newTab, busy, onClick },
}: {
  door: Omit<ResolvedDoor, 'key'>
}) {
  const { loading } = usePeekContext()
  const { Link } = useOrvekDataTableHost()
  const glyph = glyphElement(icon)
  if (!href || loading || busy) return <QuietDoor label={label} icon={glyph} disabled={busy} onClick={onClick} />

  function press(event: MouseEvent<HTMLElement>) {
    event.stopPropagation()
    onClick?.(event)
  }
  const link = { href, className: LINK_CLASS, onClick: press }
  if (Link && !newTab) {
    // A host's link takes neither a name nor a tooltip.
    return (
      <span title={label} className="flex">
        <Link {...link}>
          {glyph}
          <span className="sr-only">{label}</span>
        </Link>
      </span>
    )
  }
  const Anchor = newTab ? OutboundLink : 'a'
  return (
    <Anchor {...link} aria-label={label} title={label}>
      {glyph}
    </Anchor>
  )
}
