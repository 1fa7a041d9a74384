import { ItemContextMenu, type ItemMenuConfig } from '@quendal/design-system/item-menu'
import { useEffect, useRef } from 'react'

export interface MenuRequest {
  readonly menu: ItemMenuConfig
  readonly clientX: number
  readonly clientY: number
}

/** Each new request opens its menu at its point. */
export function MenuAtPoint({ request }: { request: MenuRequest }) {
  const trigger = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    const { clientX, clientY } = request
    const press = { clientX, clientY, bubbles: true, cancelable: true }
    trigger.current?.dispatchEvent(new MouseEvent('contextmenu', press))
  }, [request])
  return (
    <ItemContextMenu config={request.menu}>
      <span ref={trigger} hidden />
    </ItemContextMenu>
  )
}
