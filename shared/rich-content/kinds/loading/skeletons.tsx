import { ImageGlyph, MapGlyph } from '@quendal/icons/glyphs'
import { Area, Bar, Mark } from './look'

/**
 * What is counted depends on the skeleton: rows, entries, dots, questions, sections, fields, tiles
 * or pictures. No upper bound is set here, so the caller has to keep it small.
 */
export interface SkeletonOfKindProps {
  count: number
}

/**
 * The indexes from 0 up to the count: 3 gives [0, 1, 2]. Zero and negative counts give an empty
 * list, and a fraction is cut, so 2.5 gives [0, 1]. The indexes can serve as React keys because
 * the rows neither move nor hold state.
 */
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index)

export const CardSkeleton = () => (
  <div className="space-y-2">
    <Bar shape="caption" width="2/3" />
    <Bar shape="caption" width="1/2" />
    <div className="flex gap-2 pt-1">
      <Bar height="chip" width="lg" radius="full" tint="soft" />
      <Bar height="chip" width="lg" radius="full" />
    </div>
  </div>
)

/**
 * Widths alternate by index, so three rows are 2/3, 1/2 and 2/3 wide.
 */
export const ListSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-2.5">
    {upTo(count).map((row) => (
      <div key={row} className="flex items-center gap-2.5">
        <Bar shape="glyph" tint="medium" />
        <Bar shape="caption" width={row % 2 === 0 ? '2/3' : '1/2'} />
      </div>
    ))}
  </div>
)

/**
 * Header and rows share this list, so their cells line up. The `grid-cols-4` classes below must
 * change together with its length.
 */
const COLUMNS = upTo(4)

/**
 * The count is that of body rows; the header comes on top and is drawn even for 0. The last row
 * has no line under it.
 */
export const TableSkeleton = ({ count }: SkeletonOfKindProps) => (
  <Area className="overflow-hidden">
    <Area tint="faint" className="grid grid-cols-4 gap-3 rounded-none border-0 border-b p-2.5">
      {COLUMNS.map((column) => (
        <Bar key={column} shape="caption" tint="medium" />
      ))}
    </Area>
    {upTo(count).map((row) => (
      <div key={row} className="grid grid-cols-4 gap-3 p-2.5 not-last:border-b">
        {COLUMNS.map((column) => (
          <Bar key={column} shape="caption" />
        ))}
      </div>
    ))}
  </Area>
)

/**
 * The upright rule under the dot is drawn for each entry, the last one included.
 */
export const TimelineSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-1.5">
    {upTo(count).map((entry) => (
      <div key={entry} className="flex gap-3">
        <div className="flex flex-col items-center gap-1 pt-0.5">
          <Bar height="tick" width="tick" radius="full" tint="strong" />
          <Bar height="title" width="rule" radius="none" />
        </div>
        <div className="flex-1 space-y-2">
          <Bar shape="caption" width="1/3" />
          <Bar shape="caption" width="2/3" />
        </div>
      </div>
    ))}
  </div>
)

/**
 * Percentages of the chart's height. They are the React keys too, so no two may be equal.
 */
const BAR_HEIGHTS = [40, 70, 55, 90, 62, 78, 45]

/**
 * The fixed `h-32` is needed: percentage heights of the bars would come to nothing in a parent
 * without a height. `items-end` makes them grow from the bottom.
 */
export const ChartSkeleton = () => (
  <div className="flex h-32 items-end gap-2">
    {BAR_HEIGHTS.map((share, index) => (
      <Bar
        key={share}
        radius="base"
        tint={index % 2 === 0 ? 'medium' : 'soft'}
        className="flex-1"
        style={{ height: `${share}%` }}
      />
    ))}
  </div>
)

/**
 * The large slide and the three small ones keep the same aspect ratio; the small column takes a
 * fifth of the width.
 */
export const DeckSkeleton = () => (
  <div className="flex items-start gap-3">
    <Area tint="soft" wash className="flex aspect-video flex-1 flex-col justify-center gap-2.5 p-4">
      <Bar shape="title" width="1/2" tint="medium" />
      <Bar shape="caption" width="3/4" />
      <Bar shape="caption" width="2/3" />
    </Area>
    <div className="w-1/5 space-y-2">
      {upTo(3).map((slide) => (
        <Bar key={slide} radius="base" className="aspect-video" />
      ))}
    </div>
  </div>
)

/**
 * One card is drawn whatever the count, which sets only the dots beneath. The first dot is solid,
 * as the place of the card in view.
 */
export const FlashcardsSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-3">
    <Area tint="soft" wash className="flex aspect-video flex-col items-center justify-center gap-2.5">
      <Bar shape="caption" width="1/2" />
      <Bar shape="caption" width="1/3" />
    </Area>
    <div className="flex justify-center gap-1.5">
      {upTo(count).map((card) => (
        <Bar key={card} height="hairline" width="hairline" radius="full" tint={card === 0 ? 'solid' : undefined} />
      ))}
    </div>
  </div>
)

/**
 * Whole class names, because Tailwind finds classes by reading the source text; a name joined at
 * run time could go without its style. They are also keys, so they must differ.
 */
const OPTION_WIDTHS = ['w-2/3', 'w-1/2', 'w-3/5', 'w-5/12']

/**
 * Each question brings one row for each of the four option widths, so a count of 3 draws 12 option
 * rows.
 */
export const QuizSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-4">
    {upTo(count).map((question) => (
      <div key={question} className="space-y-2.5">
        <div className="flex items-center gap-2.5">
          <Bar height="chip" width="chip" radius="full" tint="medium" className="shrink-0" />
          <Bar shape="caption" width="3/4" />
        </div>
        {OPTION_WIDTHS.map((width) => (
          <div key={width} className="flex items-center gap-2.5 ps-7">
            <Bar height="caption" width="caption" radius="full" tint="soft" className="shrink-0" />
            <Bar shape="caption" className={width} />
          </div>
        ))}
      </div>
    ))}
  </div>
)

/**
 * A fragment and not a box, so that the three bars become children of the caller's stack and get
 * its spacing.
 */
const Lines = () => (
  <>
    <Bar shape="caption" />
    <Bar shape="caption" width="11/12" />
    <Bar shape="caption" width="3/4" />
  </>
)

/**
 * The opening lines are there even for a count of 0. Each section then adds a heading, a full line
 * and three bullets.
 */
export const NotesSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-2">
    <Lines />
    {upTo(count).map((section) => (
      <div key={section} className="space-y-2 pt-2">
        <Bar shape="line" width="1/3" tint="medium" />
        <Bar shape="caption" />
        {upTo(3).map((bullet) => (
          <div key={bullet} className="flex items-center gap-2.5 ps-2">
            <Bar height="hairline" width="hairline" radius="full" tint="strong" className="shrink-0" />
            <Bar shape="caption" width={bullet % 2 === 0 ? '2/3' : '1/2'} />
          </div>
        ))}
      </div>
    ))}
  </div>
)

export const FormSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-3">
    {upTo(count).map((field) => (
      <div key={field} className="space-y-1.5">
        <Bar shape="caption" width="1/4" tint="soft" />
        <Area className="p-2.5">
          <Bar shape="caption" width="1/2" />
        </Area>
      </div>
    ))}
  </div>
)

export const MediaSkeleton = () => (
  <Area tone="rose" tint="soft" wash className="grid aspect-video place-items-center">
    <Mark tone="rose">
      <ImageGlyph className="size-8" />
    </Mark>
  </Area>
)

/**
 * Four tiles make two rows of two on a narrow screen and a single row from the `sm` breakpoint on.
 */
export const StatGridSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="grid grid-cols-2 gap-2.5 sm:grid-cols-4">
    {upTo(count).map((tile) => (
      <Area key={tile} className="space-y-2 p-2.5">
        <Bar shape="caption" width="2/3" />
        <Bar shape="title" width="1/2" tint="medium" />
      </Area>
    ))}
  </div>
)

export const DocumentSkeleton = () => (
  <div className="space-y-2">
    <Bar shape="line" width="1/2" tint="medium" />
    <Lines />
    <Bar shape="line" width="1/3" tint="medium" className="mt-4" />
    <Bar shape="caption" />
    <Bar shape="caption" width="2/3" />
  </div>
)

export const DiagramSkeleton = () => (
  <div className="flex flex-col items-center gap-1.5">
    <Bar height="row" width="1/3" tint="medium" />
    <Bar height="glyph" width="rule" radius="none" />
    <div className="grid w-full grid-cols-2 gap-4">
      <Bar height="row" />
      <Bar height="row" />
    </div>
  </div>
)

/**
 * `ms-auto` pushes the middle bubble to the end side, which follows the direction of the writing.
 */
export const ChatSkeleton = () => (
  <div className="space-y-2">
    <Bar height="row" width="2/3" radius="xl" />
    <Bar height="row" width="1/2" radius="xl" tint="soft" className="ms-auto" />
    <Bar height="row" width="3/5" radius="xl" />
  </div>
)

/**
 * Only the first picture is coloured. For the others the condition is false, and spreading false
 * adds no props.
 */
export const GallerySkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="grid grid-cols-3 gap-2">
    {upTo(count).map((picture) => (
      <Bar key={picture} className="aspect-square" {...(picture === 0 && { tone: 'rose', tint: 'soft' })} />
    ))}
  </div>
)

/**
 * The numbers are the cards in each column, so the last column is shorter.
 */
export const KanbanSkeleton = () => (
  <div className="grid grid-cols-3 gap-2">
    {[2, 2, 1].map((cards, column) => (
      <Area
        // biome-ignore lint/suspicious/noArrayIndexKey: the columns are always the same
        key={column}
        {...(column === 0 && { tint: 'soft', wash: true })}
        className="space-y-2 p-2"
      >
        <Bar shape="caption" width="2/3" />
        {upTo(cards).map((card) => (
          <Bar key={card} height="row" />
        ))}
      </Area>
    ))}
  </div>
)

/**
 * Indent and width of each row: one row at the top, two a step in, and one two steps in under the
 * second of these. The widths are the keys, so they must differ.
 */
const BRANCHES = [
  ['', 'w-1/3'],
  ['ps-5', 'w-1/2'],
  ['ps-5', 'w-2/5'],
  ['ps-10', 'w-1/4'],
] as const

export const TreeSkeleton = () => (
  <div className="space-y-2">
    {BRANCHES.map(([indent, width]) => (
      <div key={width} className={`flex items-center gap-2 ${indent}`}>
        <Bar height="caption" width="caption" radius="sm" tint="medium" className="shrink-0" />
        <Bar shape="caption" className={width} />
      </div>
    ))}
  </div>
)

/**
 * The start margins go in, deeper and out again (none, 4, 8, 4, none), like a nested block.
 */
export const CodeSkeleton = () => (
  <Area className="space-y-2 p-3 font-mono">
    <Bar shape="caption" width="1/3" tone="cyan" tint="medium" />
    <Bar shape="caption" width="1/2" className="ms-4" />
    <Bar shape="caption" width="2/5" tone="fuchsia" tint="medium" className="ms-8" />
    <Bar shape="caption" width="1/3" className="ms-4" />
    <Bar shape="caption" width="1/5" tone="cyan" tint="medium" />
  </Area>
)

const PINS = ['top-1/4 left-1/4', 'top-1/3 right-1/4', 'bottom-1/5 left-2/5']

/**
 * `relative` makes this area the frame that the pins are placed in. Being `absolute`, they take no
 * cell of the grid, so the glyph stays in the centre.
 */
export const MapSkeleton = () => (
  <Area tone="emerald" tint="soft" wash className="relative grid aspect-2/1 place-items-center">
    <Mark tone="emerald">
      <MapGlyph className="size-8" />
    </Mark>
    {PINS.map((place) => (
      <Bar
        key={place}
        height="tick"
        width="tick"
        radius="full"
        tone="rose"
        tint="solid"
        className={`absolute ${place}`}
      />
    ))}
  </Area>
)

const SHARES = [62, 38, 80, 25, 55]

/**
 * The shares start again after five rows: row 5 takes 5 % 5 = 0, which is 62% once more.
 */
export const ProgressSkeleton = ({ count }: SkeletonOfKindProps) => (
  <div className="space-y-3">
    {upTo(count).map((row) => (
      <div key={row} className="space-y-1.5">
        <div className="flex justify-between">
          <Bar shape="caption" width="1/3" />
          <Bar shape="caption" width="2xs" />
        </div>
        <div className="overflow-hidden rounded-full bg-muted/60">
          <Bar height="hairline" radius="full" tint="solid" style={{ width: `${SHARES[row % SHARES.length]}%` }} />
        </div>
      </div>
    ))}
  </div>
)

export const GenericSkeleton = () => (
  <div className="space-y-2">
    <Bar shape="caption" width="2/3" />
    <Bar shape="caption" width="1/2" tint="faint" />
    <Bar shape="caption" width="5/6" />
  </div>
)
