import { readTitleTooltipsAcquirer } from '@quendal/design-system/tip-placement/title-texts'
import { Tooltip as Primitive } from 'radix-ui'
import { useEffect } from 'react'
import { HasProviderContext } from './state'

export const TOOLTIP_OPEN_DELAY_MS = 200

export interface TooltipProviderProps extends Primitive.TooltipProviderProps {
  /** False leaves plain `title` attributes to the browser. */
  titleTooltips?: boolean
}

/** Holds the title layer until the answered function is called. The layer is loaded on first use. */
function holdTitleTooltips(): () => void {
  const acquire = readTitleTooltipsAcquirer()
  if (acquire) return acquire()

  let wanted = true
  let release: (() => void) | undefined
  import('@quendal/design-system/title-tooltips').then(
    ({ acquireTitleTooltips }) => {
      if (wanted) release = acquireTitleTooltips()
    },
    (error: unknown) =>
      console.error('[design-system] the title tooltips could not load; native titles show instead', error),
  )
  return () => {
    wanted = false
    release?.()
  }
}

export function TooltipProvider({
  titleTooltips = true,
  delayDuration = TOOLTIP_OPEN_DELAY_MS,
  // Radix would open the next tip at once; the trigger has a short wait of its own for that.
  skipDelayDuration = 0,
  ...props
}: TooltipProviderProps) {
  useEffect(() => (titleTooltips ? holdTitleTooltips() : undefined), [titleTooltips])
  return (
    <HasProviderContext value={true}>
      <Primitive.Provider delayDuration={delayDuration} skipDelayDuration={skipDelayDuration} {...props} />
    </HasProviderContext>
  )
}
