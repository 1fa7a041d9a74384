/*
 * Draws the design tokens as specimens: text styles, surfaces, state colours and chip tones. The
 * first three are class names, written out whole because Tailwind finds classes by scanning the
 * source and cannot see ones joined at run time. Chip tones are CSS variables instead, so their
 * names can be put together from a word.
 */
import { Example } from '../../example'

export const title = 'Tokens'

/**
 * The label drops the `text-` prefix and whatever follows the first space: `text-code font-mono`
 * reads `code`.
 */
const TEXTS = [
  'text-title-large',
  'text-title-1',
  'text-title-2',
  'text-title-3',
  'text-headline',
  'text-body',
  'text-callout',
  'text-subheadline',
  'text-footnote',
  'text-caption',
  'text-caption-2',
  'text-code font-mono',
]

/**
 * The last class serves as the label, which tells apart the two surfaces that share `bg-control`.
 * The whole string is the React key and must stay unique.
 */
const SURFACES = [
  'bg-window',
  'bg-muted',
  'bg-accent',
  'bg-fill-secondary',
  'bg-fill-tertiary',
  'bg-control shadow-control',
  'bg-control shadow-raised',
  'bg-popover shadow-popover',
]

/**
 * Each pair holds the filled look first and then the ink on a ten percent wash; both are drawn
 * under the same name.
 */
const STATES = {
  Primary: ['bg-primary text-primary-foreground', 'bg-primary/10 text-primary-ink'],
  Success: ['bg-success text-success-foreground', 'bg-success/10 text-success-ink'],
  Info: ['bg-info text-info-foreground', 'bg-info/10 text-info-ink'],
  Warning: ['bg-warning text-warning-foreground', 'bg-warning/10 text-warning-ink'],
  Destructive: ['bg-destructive text-destructive-foreground', 'bg-destructive/10 text-destructive-ink'],
}

const CHIP_TONES = [
  'neutral',
  'slate',
  'sky',
  'blue',
  'indigo',
  'violet',
  'fuchsia',
  'pink',
  'rose',
  'orange',
  'amber',
  'lime',
  'emerald',
  'teal',
  'cyan',
]

/**
 * The variable has to hold bare channels, since `hsl()` is put around it here: sky at 0.1 gives
 * `hsl(var(--orvek-chip-sky) / 0.1)`. A tone without a variable would make the colour invalid,
 * leaving inherited text on no background.
 */
const chipColour = (tone: string, alpha: number) => `hsl(var(--orvek-chip-${tone}) / ${alpha})`

export default function Tokens() {
  return (
    <>
      <Example title="Text" className="items-baseline gap-x-5">
        {TEXTS.map((look) => (
          <span key={look} className={look}>
            {look.replace(/^text-| .*/g, '')}
          </span>
        ))}
      </Example>
      <Example title="Surfaces" className="gap-3">
        {SURFACES.map((look) => (
          <span key={look} className={`rounded-group px-3 py-4 text-footnote ${look}`}>
            {look.split(' ').at(-1)}
          </span>
        ))}
      </Example>
      <Example title="States" note="Filled, and as ink on a wash.">
        {Object.entries(STATES).flatMap(([name, looks]) =>
          looks.map((look) => (
            <span key={look} className={`rounded-control px-2.5 py-1 font-medium ${look}`}>
              {name}
            </span>
          )),
        )}
      </Example>
      <Example title="Chip tones">
        {CHIP_TONES.map((tone) => (
          <span
            key={tone}
            className="rounded-full px-2.5 py-0.5 text-callout"
            style={{ color: chipColour(tone, 1), background: chipColour(tone, 0.1) }}
          >
            {tone}
          </span>
        ))}
      </Example>
    </>
  )
}
