import { cn } from '@quendal/design-system/cn'
import { AwardGlyph, CrownGlyph, MedalGlyph } from '@quendal/icons/glyphs'
import type { TopThree } from './ranking'

/** The best three: their marks, and the tint of their rows, which the cells lay over their own ground. */
export const PLACES = [
  { key: 'winner', name: 'Winner', Icon: CrownGlyph, ink: 'text-gold', tint: '[--tint:hsl(var(--gold-ground))]' },
  {
    key: 'runnerUp',
    name: 'Runner-up',
    Icon: MedalGlyph,
    ink: 'text-label-secondary',
    tint: '[--tint:hsl(var(--muted))]',
  },
  { key: 'third', name: 'Third', Icon: AwardGlyph, ink: 'text-bronze', tint: '[--tint:hsl(var(--bronze-ground))]' },
] as const satisfies readonly { readonly key: keyof TopThree; readonly [more: string]: unknown }[]

export const placeAt = (top: TopThree, item: number) => PLACES.find(({ key }) => top[key] === item)

export function PlaceMark({ top, item }: { top: TopThree; item: number }) {
  const place = placeAt(top, item)
  if (!place) return null
  const { Icon, name, ink } = place
  return <Icon role="img" aria-hidden={false} aria-label={name} className={cn('size-4 shrink-0', ink)} />
}

export const scoreTone = (score: number) => (score >= 80 ? 'success' : score >= 60 ? 'warning' : 'destructive')
