import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { Tabs as Primitive } from 'radix-ui'
import type { ComponentProps } from 'react'

const GAPS = { sm: 'space-y-2', md: 'space-y-3', lg: 'space-y-4', xl: 'space-y-6' }
const LAYOUT_GAPS = { sm: 'flex flex-col gap-2', md: 'flex flex-col gap-3' }
const PADDINGS = { md: 'p-4', inset: 'px-3 pt-2' }

export interface TabsProps extends ComponentProps<typeof Primitive.Root> {
  gap?: WordOf<typeof GAPS>
  layoutGap?: WordOf<typeof LAYOUT_GAPS>
  padding?: WordOf<typeof PADDINGS>
}

export function Tabs({ gap, layoutGap, padding, className, ...props }: TabsProps) {
  return (
    <Primitive.Root
      data-gap={knownWord(GAPS, gap)}
      className={cn(ownValue(GAPS, gap), ownValue(LAYOUT_GAPS, layoutGap), ownValue(PADDINGS, padding), className)}
      {...props}
    />
  )
}

const OVERFLOWS = {
  clip: 'h-9 items-center overflow-x-auto [scrollbar-width:none]',
  wrap: 'h-auto flex-wrap items-start justify-start',
}

export function TabsList({
  overflow,
  className,
  ...props
}: ComponentProps<typeof Primitive.List> & { overflow?: WordOf<typeof OVERFLOWS> }) {
  const known = knownWord(OVERFLOWS, overflow) ?? 'clip'
  return (
    <Primitive.List
      data-slot="tabs-list"
      data-overflow={known}
      className={cn(
        'inline-flex max-w-full rounded-lg bg-muted p-1 text-muted-foreground',
        OVERFLOWS[known],
        className,
      )}
      {...props}
    />
  )
}

const TRIGGER_CLASS = [
  'inline-flex items-center justify-center gap-1.5 whitespace-nowrap rounded-md px-3 py-1 font-medium text-sm',
  'outline-none transition-colors duration-100 focus-visible:ring-3 focus-visible:ring-primary/25',
  'data-[state=active]:bg-segment data-[state=active]:text-foreground data-[state=active]:shadow-control',
  'disabled:cursor-not-allowed disabled:text-disabled-foreground [&_svg]:size-4 [&_svg]:shrink-0',
]

/** A trigger in the colour of its surroundings. */
export function TabsTriggerCore({ className, ...props }: ComponentProps<typeof Primitive.Trigger>) {
  return <Primitive.Trigger data-slot="tabs-trigger" className={cn(TRIGGER_CLASS, className)} {...props} />
}
// A built page has no names of functions, and callers tell their children apart by these.
TabsTriggerCore.displayName = 'TabsTriggerCore'

export function TabsTrigger({ className, ...props }: ComponentProps<typeof Primitive.Trigger>) {
  return <TabsTriggerCore className={cn('text-muted-foreground enabled:hover:text-foreground', className)} {...props} />
}
TabsTrigger.displayName = 'TabsTrigger'

export const TABS_CONTENT_PADDING_CLASS = {
  xs: 'p-1',
  sm: 'p-2',
  snug: 'p-3',
  top: 'pt-3',
  stacked: 'pt-3 pb-6',
  sides: 'px-3 pb-3',
  gutter: 'pe-1',
  panel: 'px-3 py-2',
  md: 'p-4',
  lg: 'p-6',
} as const

const FRAMES = { card: 'bg-card', muted: 'bg-muted', faint: 'bg-muted/30' }
const HEIGHTS = { workspace: 'md:data-[state=active]:flex md:h-120 md:flex-col' }

export interface TabsContentProps extends ComponentProps<typeof Primitive.Content> {
  padding?: WordOf<typeof TABS_CONTENT_PADDING_CLASS>
  gap?: WordOf<typeof GAPS>
  layoutGap?: WordOf<typeof LAYOUT_GAPS>
  frame?: WordOf<typeof FRAMES>
  height?: WordOf<typeof HEIGHTS>
}

export function TabsContent({ padding, gap, layoutGap, frame, height, className, ...props }: TabsContentProps) {
  const frameClass = ownValue(FRAMES, frame)
  return (
    <Primitive.Content
      data-slot="tabs-content"
      data-padding={knownWord(TABS_CONTENT_PADDING_CLASS, padding)}
      data-gap={knownWord(GAPS, gap)}
      className={cn(
        'mt-2 outline-none focus-visible:ring-3 focus-visible:ring-primary/25 data-[state=inactive]:hidden',
        ownValue(TABS_CONTENT_PADDING_CLASS, padding),
        ownValue(GAPS, gap),
        ownValue(LAYOUT_GAPS, layoutGap),
        frameClass && ['rounded-lg border', frameClass],
        ownValue(HEIGHTS, height),
        className,
      )}
      {...props}
    />
  )
}
