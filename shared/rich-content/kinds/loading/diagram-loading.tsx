import { cn } from '@quendal/design-system/cn'
import {
  ArrowDownGlyph,
  ArrowRightGlyph,
  CircleDotGlyph,
  CircleGlyph,
  CpuGlyph,
  createGlyph,
  DatabaseGlyph,
  GitBranchGlyph,
  GlobeGlyph,
  type Glyph,
  LayersGlyph,
  MoveGlyph,
  NetworkGlyph,
  RotateCcwGlyph,
  ServerGlyph,
  SettingsGlyph,
  SquareGlyph,
  UsersGlyph,
  ZapGlyph,
} from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

/**
 * Built with `createGlyph` so that it can stand wherever a `Glyph` is asked for. The pure mark
 * lets a bundler drop the call when nothing uses the result.
 */
const DiamondGlyph = /* @__PURE__ */ createGlyph('diamond', [
  ['path', { d: 'M10.6 2.6a2 2 0 0 1 2.8 0l8 8a2 2 0 0 1 0 2.8l-8 8a2 2 0 0 1-2.8 0l-8-8a2 2 0 0 1 0-2.8z' }],
])

/**
 * The class names are written out in full because Tailwind finds classes by scanning the source
 * text; a name pieced together from a colour variable would get no styles. The keys also define
 * `Tone`, so a new tone needs just an entry here.
 */
const TONES = {
  blue: 'border-blue-500/30 bg-blue-500/10 text-blue-600 dark:text-blue-400',
  purple: 'border-purple-500/30 bg-purple-500/10 text-purple-600 dark:text-purple-400',
  green: 'border-green-500/30 bg-green-500/10 text-green-600 dark:text-green-400',
  orange: 'border-orange-500/30 bg-orange-500/10 text-orange-600 dark:text-orange-400',
  indigo: 'border-indigo-500/30 bg-indigo-500/10 text-indigo-600 dark:text-indigo-400',
  teal: 'border-teal-500/30 bg-teal-500/10 text-teal-600 dark:text-teal-400',
  yellow: 'border-yellow-500/30 bg-yellow-500/10 text-yellow-600 dark:text-yellow-400',
  red: 'border-red-500/30 bg-red-500/10 text-red-600 dark:text-red-400',
  gray: 'border-gray-500/30 bg-gray-500/10 text-gray-600 dark:text-gray-400',
}

type Tone = keyof typeof TONES
type Sign = readonly [Glyph: Glyph, tone: Tone]
/**
 * Spreads `Sign` after the label, so a row is label, glyph and tone in that order. The lists below
 * take rows apart by position.
 */
type LabelledSign = readonly [label: string, ...Sign]

/**
 * The labels serve as React keys, so they must stay distinct within this table.
 */
const DIAGRAM_TYPES: readonly LabelledSign[] = [
  ['Flowchart', GitBranchGlyph, 'blue'],
  ['Mind Map', CircleDotGlyph, 'purple'],
  ['Org Chart', UsersGlyph, 'green'],
  ['Network', NetworkGlyph, 'orange'],
  ['System', ServerGlyph, 'indigo'],
  ['Process', SettingsGlyph, 'teal'],
]

/**
 * `Process` and `System` occur in the table above too. That is allowed, because React compares
 * keys among siblings only.
 */
const NODE_TYPES: readonly LabelledSign[] = [
  ['Start/End', CircleGlyph, 'green'],
  ['Process', SquareGlyph, 'blue'],
  ['Decision', DiamondGlyph, 'orange'],
  ['Data', DatabaseGlyph, 'purple'],
  ['System', ServerGlyph, 'gray'],
]

/**
 * The tone serves as the React key where these are drawn, so no two entries may share one.
 */
const FEATURES: readonly Sign[] = [
  [MoveGlyph, 'blue'],
  [ZapGlyph, 'purple'],
  [RotateCcwGlyph, 'orange'],
]

/** These measure nothing. They only say what is done. */
const STEPS = [
  ['Parsing diagram structure', 95, 'from-blue-500 to-indigo-500'],
  ['Creating interactive nodes', 80, 'from-indigo-500 to-purple-500'],
  ['Building connections', 65, 'from-purple-500 to-pink-500'],
  ['Optimizing layout', 45, 'from-pink-500 to-red-500'],
  ['Enabling interactions', 25, 'from-red-500 to-orange-500'],
] as const

/**
 * Both animations sit behind `motion-safe`, so neither runs for people who ask for reduced motion.
 */
const FADING = 'motion-safe:animate-pulse'
const HOPPING = 'motion-safe:animate-bounce'

/**
 * Puts off the start of an animation, not the appearance: the element is visible from the first
 * frame. At 150 ms a card, the sixth diagram type starts to pulse at 750 ms.
 */
const after = (milliseconds: number) => ({ animationDelay: `${milliseconds}ms` })

const Line = ({ className }: { readonly className: string }) => (
  <div className={cn('h-2 rounded-full bg-foreground/10', className)} />
)

/**
 * The heading is a glyph with a blank bar in place of words. Content too wide for the panel is
 * clipped by `overflow-hidden`, so it can't spill over the border.
 */
const Panel = ({ Icon, children }: { readonly Icon: Glyph; readonly children: ReactNode }) => (
  <div className="space-y-3 overflow-hidden rounded-lg border bg-card/70 p-3">
    <div className="flex items-center gap-2 text-muted-foreground">
      <Icon className={cn('size-4', FADING)} />
      <Line className="w-32" />
    </div>
    {children}
  </div>
)

interface SignProps {
  readonly sign: Sign
  readonly delay: number
  readonly small?: boolean
}

/**
 * The large box may shrink below its 6rem in a narrow flow, through `min-w-0` and `max-w-full`;
 * the small one keeps its 2rem because of `shrink-0`.
 */
const Box = ({ sign: [Icon, tone], delay, small }: SignProps) => (
  <div
    className={cn(
      'grid min-w-0 place-items-center rounded-md border',
      small ? 'size-8 shrink-0' : 'h-10 w-24 max-w-full',
      FADING,
      TONES[tone],
    )}
    style={after(delay)}
  >
    <Icon className="size-4" />
  </div>
)

const Arrow = ({ Icon = ArrowRightGlyph, delay }: { readonly Icon?: Glyph; readonly delay: number }) => (
  <Icon className={cn('size-4 shrink-0 text-muted-foreground', FADING)} style={after(delay)} />
)

/**
 * The delays grow along the drawn path, from 0 ms at the first box to 1400 ms at the last, so the
 * pulse seems to travel through the flow. The left branch starts its arrow at 600 ms and its box
 * at 700 ms, the right one at 800 and 900 ms. In the branches the tone is the key, so the two must
 * differ.
 */
const MockFlow = () => (
  <div className="flex flex-col items-center gap-2">
    <div className="flex max-w-full items-center gap-2">
      <Box sign={[CircleGlyph, 'green']} delay={0} />
      <Arrow delay={200} />
      <Box sign={[SettingsGlyph, 'blue']} delay={300} />
    </div>
    <Arrow Icon={ArrowDownGlyph} delay={400} />
    <Box sign={[DiamondGlyph, 'orange']} delay={500} />
    <div className="flex max-w-full gap-2 sm:gap-8">
      {(
        [
          [DatabaseGlyph, 'purple', 600],
          [SquareGlyph, 'red', 800],
        ] as const
      ).map(([Icon, tone, delay]) => (
        <div key={tone} className="flex min-w-0 flex-1 flex-col items-center gap-2">
          <Arrow Icon={ArrowDownGlyph} delay={delay} />
          <Box sign={[Icon, tone]} delay={delay + 100} />
        </div>
      ))}
    </div>
    <div className="flex max-w-full flex-wrap items-center justify-center gap-2">
      <Box small sign={[GlobeGlyph, 'teal']} delay={1000} />
      <Arrow delay={1100} />
      <Box small sign={[ServerGlyph, 'gray']} delay={1200} />
      <Arrow delay={1300} />
      <Box small sign={[CpuGlyph, 'yellow']} delay={1400} />
    </div>
  </div>
)

/**
 * The three small glyphs are placed against the `relative` wrapper and hang over its edges by
 * negative offsets, so a clipping ancestor close around it would cut them.
 */
const Emblem = () => (
  <div className="relative mx-auto size-16">
    <div className={cn('grid size-16 place-items-center rounded-xl border', FADING, TONES.blue)}>
      <NetworkGlyph className="size-8" />
    </div>
    <GitBranchGlyph
      className={cn('absolute -top-1.5 -right-1.5 size-6 rounded-full border p-1', HOPPING, TONES.green)}
    />
    <DatabaseGlyph
      className={cn('absolute -bottom-1.5 -left-1.5 size-6 rounded-full border p-1', HOPPING, TONES.purple)}
      style={after(300)}
    />
    <CircleDotGlyph className={cn('absolute -top-2 -left-2 size-4 text-orange-500', FADING)} style={after(500)} />
  </div>
)

export interface DiagramLoadingVisualizationProps {
  readonly title?: string
}

/** Holds the place of an interactive diagram while it arrives. Only its words are read aloud. */
export default function DiagramLoadingVisualization({
  title = 'Loading Interactive Diagram...',
}: DiagramLoadingVisualizationProps) {
  // The status role makes this a live region, which is why the decoration below the heading is
  // `aria-hidden`: without that, the sample labels and the fixed percentages could be announced
  // along with the title.
  return (
    <div
      role="status"
      aria-busy
      className="mx-auto w-full max-w-4xl space-y-4 rounded-xl border border-blue-200 bg-linear-to-br from-blue-50 via-indigo-50 to-purple-50 p-4 dark:border-blue-900 dark:from-blue-950/40 dark:via-indigo-950/40 dark:to-purple-950/40"
    >
      <Emblem />
      <div className="text-center">
        <p className="text-headline">{title}</p>
        <p className="text-callout text-muted-foreground">Rendering interactive flow diagram...</p>
      </div>
      <div aria-hidden className="space-y-4">
        <Panel Icon={NetworkGlyph}>
          <MockFlow />
        </Panel>
        <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,max(7rem,30%)),1fr))] gap-2">
          {DIAGRAM_TYPES.map(([label, Icon, tone], index) => (
            <div
              key={label}
              className={cn('space-y-2 rounded-lg border p-2', FADING, TONES[tone])}
              style={after(150 * index)}
            >
              <div className="flex items-center gap-2 text-footnote">
                <Icon className="size-4 shrink-0" />
                <span className="truncate">{label}</span>
              </div>
              <Line className="w-full" />
              <Line className="w-2/3" />
            </div>
          ))}
        </div>
        <Panel Icon={LayersGlyph}>
          <div className="flex flex-wrap gap-2">
            {NODE_TYPES.map(([label, Icon, tone], index) => (
              <span
                key={label}
                className={cn(
                  'flex items-center gap-1.5 rounded-full border px-2 py-1 text-footnote',
                  FADING,
                  TONES[tone],
                )}
                style={after(100 * index)}
              >
                <Icon className="size-3" />
                {label}
              </span>
            ))}
          </div>
        </Panel>
        <Panel Icon={MoveGlyph}>
          <div className="flex gap-2">
            {FEATURES.map((sign, index) => (
              <Box key={sign[1]} small sign={sign} delay={200 * index} />
            ))}
          </div>
        </Panel>
        <div className="space-y-2">
          {STEPS.map(([label, percent, colors], index) => (
            <div key={label} className={cn('space-y-1 text-footnote', FADING)} style={after(200 * index)}>
              <div className="flex justify-between gap-2">
                <span>{label}</span>
                <span className="tabular-nums">{percent}%</span>
              </div>
              <div className="h-1.5 overflow-hidden rounded-full bg-foreground/10">
                <div
                  className={cn('h-full rounded-full bg-linear-to-r transition-[width] duration-1000', colors)}
                  style={{ width: `${percent}%` }}
                />
              </div>
            </div>
          ))}
        </div>
        <div className="mx-auto flex w-fit items-center gap-2 rounded-full border bg-card/70 px-3 py-1.5 text-footnote">
          {['bg-blue-500', 'bg-indigo-500', 'bg-purple-500'].map((color, index) => (
            <span key={color} className={cn('size-1.5 rounded-full', HOPPING, color)} style={after(100 * index)} />
          ))}
          Rendering interactive diagram
        </div>
      </div>
    </div>
  )
}
