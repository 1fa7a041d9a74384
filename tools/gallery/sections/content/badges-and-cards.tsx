/*
 * Lays out badges, cards, spinners and scroll fades in their variants, for comparison by eye. It
 * has no state: the lists of names at the top are mapped to one element for each name, which also
 * serves as its label and key. The same variants appear as single badges, in a row of fixed width
 * and in a sideways scroller, so one list feeds three examples. Long names and a run of five
 * hundred badges test the layout at its limits.
 */
import { Badge, BadgeRow, ControlBadge } from '@quendal/design-system/badge'
import {
  Card,
  CardAction,
  CardContent,
  CardDescription,
  CardFooter,
  CardHeader,
  CardTitle,
} from '@quendal/design-system/card'
import { Button } from '@quendal/design-system/control-button'
import { LayoutChip } from '@quendal/design-system/layout-chip'
import { ScrollFade } from '@quendal/design-system/scroll-fade'
import { Separator } from '@quendal/design-system/separator'
import { SPINNER_SIZES, SPINNER_TONES, Spinner } from '@quendal/design-system/spinner'
import { BoxesGlyph, CheckGlyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME, NUMBERS_TO_500 } from '../../samples'

export const title = 'Badges and cards'

/**
 * Columns are at least 14rem wide and share what is left over. The inner min keeps a narrow
 * container from overflowing: at 10rem the one column is 10rem wide, not 14. With gaps of 0.75rem,
 * three columns need 3 × 14 + 2 × 0.75 = 43.5rem. Items keep their own height instead of
 * stretching to the tallest in the row.
 */
const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(min(14rem,100%),1fr))] items-start gap-3'
/**
 * Control badges use all six, while cards skip the first, so "neutral" has to stay at the front.
 */
const TONES = ['neutral', 'primary', 'success', 'warning', 'destructive', 'info']
/**
 * Eight filled names and six that start with "outline" make fourteen, which are more than the
 * narrow badge row is meant to fit.
 */
const VARIANTS = [
  ...['default', 'secondary', 'neutral', 'success', 'warning', 'destructive', 'info', 'brand'],
  ...['outline', 'outline-muted', 'outline-success', 'outline-warning', 'outline-info', 'outline-destructive'],
]

/**
 * Spinner sizes and tones come from the design system's own tables, in the order of their keys: at
 * most the first eight sizes, and the tones without the last. The upright scroll fade needs
 * content taller than its box. In Tailwind's default scale the box is 9rem high, and the padding
 * of twenty lines alone is 20 × 0.5 = 10rem. In the sideways one, the children may not shrink, or
 * the badges could be squeezed instead of running past the edge.
 */
export default function BadgesAndCards() {
  return (
    <>
      <Example title="Control badge">
        {TONES.map((tone) => (
          <ControlBadge key={tone} tone={tone}>
            {tone}
          </ControlBadge>
        ))}
        <ControlBadge tone="success" icon={<CheckGlyph />}>
          Paid
        </ControlBadge>
        <ControlBadge mono>{LONG_NAME}</ControlBadge>
      </Example>
      <Example title="Badge">
        {VARIANTS.map((variant) => (
          <Badge key={variant} variant={variant}>
            {variant}
          </Badge>
        ))}
        {['sm', 'tight', 'lg'].map((size) => (
          <Badge key={size} size={size}>
            {size}
          </Badge>
        ))}
        <Badge size="mark">3</Badge>
        <Badge current>
          <CheckGlyph /> Current
        </Badge>
        <Badge variant="neutral">{LONG_NAME}</Badge>
        <LayoutChip text="Layout changed" />
        <LayoutChip text="12 nodes" info />
      </Example>
      <Example title="Badge row" note="Only what fits on the line.">
        <BadgeRow className="w-64">
          {VARIANTS.map((variant) => (
            <Badge key={variant} variant={variant}>
              {variant}
            </Badge>
          ))}
        </BadgeRow>
      </Example>
      <Example title="Card" className={GRID}>
        {['sm', 'md', 'lg'].map((size) => (
          <Card key={size} size={size}>
            <CardHeader>
              <CardTitle icon={<BoxesGlyph />}>
                Stock
                <CardAction>
                  <ControlBadge>{size}</ControlBadge>
                </CardAction>
              </CardTitle>
              <CardDescription>Counted this morning.</CardDescription>
            </CardHeader>
            <CardContent>Twelve items are running low.</CardContent>
            <CardFooter gap="sm">
              <Button variant="primary">Reorder</Button>
              <Button variant="quiet">Later</Button>
            </CardFooter>
          </Card>
        ))}
        {TONES.slice(1).map((tone) => (
          <Card key={tone} tone={tone} padding="sm">
            {tone}
          </Card>
        ))}
        {['muted', 'info-gradient'].map((surface) => (
          <Card key={surface} surface={surface} padding="sm">
            {surface}
          </Card>
        ))}
        <Card padding="sm" interactive>
          interactive
        </Card>
        <Card padding="sm" selected>
          selected
        </Card>
        <Card padding="sm" dashed textured muted>
          dashed, textured, muted
        </Card>
      </Example>
      <Example title="Spinner" className="gap-3">
        {Object.keys(SPINNER_SIZES)
          .slice(0, 8)
          .map((size) => (
            <Spinner key={size} size={size} tone="muted" />
          ))}
        <Separator orientation="vertical" />
        {Object.keys(SPINNER_TONES)
          .slice(0, -1)
          .map((tone) => (
            <Spinner key={tone} tone={tone} label={tone} />
          ))}
      </Example>
      <Example title="Scroll fade" className={GRID}>
        <ScrollFade moreBelow="More" className="h-36" wrapperClassName="rounded-group border px-3">
          {NUMBERS_TO_500.slice(0, 20).map((number) => (
            <p key={number} className="py-1">
              Line {number}
            </p>
          ))}
        </ScrollFade>
        <ScrollFade orientation="horizontal" scrollbar="visible" className="flex gap-1.5 pb-2 *:shrink-0">
          {VARIANTS.map((variant) => (
            <Badge key={variant} variant={variant}>
              {variant}
            </Badge>
          ))}
        </ScrollFade>
      </Example>
      <FiveHundred draw={(number) => <Badge>Badge {number}</Badge>} />
    </>
  )
}
