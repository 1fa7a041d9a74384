/*
 * Turns a host's TextStats add-on into pieces a field can place: rows for its menu, a panel that
 * replaces the menu, and a bar below the text. Two local states remember whether the bar and the
 * panel are wanted, and the menu rows change them. Each piece sits in a HostBoundary of its own.
 */
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { warnMissingAddOn } from '@quendal/design-system/writing-add-ons'
import { type ReactNode, useEffect, useState } from 'react'
import type { ProTextareaProps } from '../types'
import type { WritingField } from '../use-writing-field'

/** What the host's text statistics add to a field. */
export function useTextStatistics(field: WritingField, props: ProTextareaProps, isOffered: boolean) {
  const { TextStats } = field.addOns
  const { enableTextStats = false, defaultShowTextStatsBar = true } = props
  const [wantsBar, setWantsBar] = useState(defaultShowTextStatsBar)
  const [wantsPanel, setWantsPanel] = useState(false)
  useEffect(() => {
    if (enableTextStats && !TextStats) warnMissingAddOn('TextStats')
  }, [enableTextStats, TextStats])

  // The one switch for all pieces: undefined here empties the rows, the panel and the bar, while
  // the two wishes stay stored and count again once Stats returns.
  const Stats = enableTextStats && isOffered ? TextStats : undefined
  const showsBar = Boolean(Stats) && wantsBar
  const guarded = (part: ReactNode) => <HostBoundary what="text statistics">{part}</HostBoundary>
  return {
    showsBar,
    menuItems: Stats && (
      <>
        <hr className="my-1 h-px border-0 bg-border" />
        {guarded(
          <Stats.MenuItems
            showsBar={wantsBar}
            onToggleBar={() => setWantsBar(!wantsBar)}
            onOpenPanel={() => setWantsPanel(true)}
          />,
        )}
      </>
    ),
    closePanel: () => setWantsPanel(false),
    /** Drawn in place of the menu. */
    panel(closeMenu: () => void): ReactNode {
      // Null lets the menu's own body show, as the result is passed on as replaceBody.
      if (!Stats || !wantsPanel) return null
      return (
        <div className="w-56">
          {guarded(<Stats.Panel text={field.text} onBack={() => setWantsPanel(false)} onClose={closeMenu} />)}
        </div>
      )
    },
    bar: Stats && wantsBar && <div className="max-sm:hidden">{guarded(<Stats.Bar text={field.text} />)}</div>,
  }
}

export type TextStatistics = ReturnType<typeof useTextStatistics>
