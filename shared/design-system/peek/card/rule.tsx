/*
 * Draws the hairline between a card's parts, level or upright, with margins that follow the card's
 * density, hidden from assistive technology.
 */
import { cn } from '@quendal/design-system/cn'
import { densitySpacing, usePeekContext } from './contexts'

export function PeekRule({ vertical = false }: { vertical?: boolean }) {
  const card = usePeekContext()
  const place = vertical ? ['w-px', card.density === 'compact' ? 'my-2' : 'my-3'] : ['h-px', densitySpacing(card).rule]
  return <div aria-hidden className={cn('orvek-peek-rule', place)} />
}
