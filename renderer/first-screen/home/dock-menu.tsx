import type { FirstScreenBridge } from '@quendal/bridges/contract'
import {
  ContextMenu,
  ContextMenuCheckboxItem,
  ContextMenuContent,
  ContextMenuTrigger,
} from '@quendal/design-system/context-menu'
import { useEffect, useRef } from 'react'
import { reported } from '../../reported'
import type { TileApp } from './tile-app'

export type ContextPress = Pick<MouseEvent, 'clientX' | 'clientY'>

export interface DockMenuProps {
  bridge: FirstScreenBridge
  app: TileApp
  /** The context press. Each new one opens the menu at its point. */
  press: ContextPress
}

/**
 * A tile's context menu. It is loaded by the first context press, which then reaches a trigger of its own: wrapping the
 * tile afterwards would draw the tile anew, and lose its picture and the keyboard.
 */
export function DockMenu({ bridge, app, press }: DockMenuProps) {
  const trigger = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    trigger.current?.dispatchEvent(new MouseEvent('contextmenu', { ...press, bubbles: true, cancelable: true }))
  }, [press])

  return (
    // A modal menu locks scrolling with a style element, which the page's content policy refuses.
    <ContextMenu modal={false}>
      <ContextMenuTrigger ref={trigger} hidden />
      <ContextMenuContent width="content" aria-label={app.name} className="min-w-44">
        <ContextMenuCheckboxItem
          data-keep-in-dock={app.id}
          aria-label={`Keep ${app.name} in Dock`}
          checked={app.docked === true}
          onCheckedChange={(checked) => reported(() => bridge.keepInDock(app.id, checked))()}
        >
          Keep in Dock
        </ContextMenuCheckboxItem>
      </ContextMenuContent>
    </ContextMenu>
  )
}
