import { moveKept } from '@quendal/design-system/kept-portal/move-kept'
import { getTopLayerHost, subscribeTopLayerHost } from '@quendal/design-system/layers/top-layer-host'
import {
  dismissToastNotice,
  liveNotices,
  type NoticeTone,
  showToastNotice,
  subscribeNotices,
} from '@quendal/design-system/notices'
import { noticeDurationMs, registerToast, type ToastHost, type ToastLevel } from '@quendal/kit/notify'
import { textOf } from '@quendal/kit/unknown-value'
import { type MouseEvent, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { createPortal } from 'react-dom'
import { NoticeCards } from './notice-cards'
import { followFooters } from './room-below-notices'

let lastKey = 0

function showAs(tone: NoticeTone, level: ToastLevel): NonNullable<ToastHost['info']> {
  return (message, { id, description, remedy, action, cancel, onClose, duration } = {}) => {
    const line = [description, remedy].filter(Boolean).map(textOf).join(' ')
    // Notices that read the same share a card, but each "Undo" undoes something else.
    const key = id ?? (action || cancel ? `notice-with-buttons-${++lastKey}` : undefined)
    const shown = showToastNotice(
      {
        tone,
        title: textOf(message),
        ...(line && { line }),
        ...(key !== undefined && { key: String(key) }),
        ...(action && { action: { label: action.label, run: () => action.onClick() } }),
        ...(onClose && { onClose }),
        ...(cancel && { cancel: { label: cancel.label, run: () => cancel.onClick() } }),
      },
      noticeDurationMs(level, duration),
    )
    return id ?? shown
  }
}

const TOAST_HOST: ToastHost = {
  message: showAs('info', 'message'),
  info: showAs('info', 'info'),
  success: showAs('success', 'success'),
  warning: showAs('warning', 'warning'),
  error: showAs('danger', 'error'),
  dismiss: (id) => dismissToastNotice(id == null ? undefined : String(id)),
}

/** A press on a notice takes the keyboard from nobody. */
const keepKeyboard = (event: MouseEvent) => {
  if (event.target instanceof Element && event.target.closest('button')) event.preventDefault()
}

/** Draws all that the page tells by notices, as cards over everything else. A page has one. */
export function NoticeHost() {
  const notices = useSyncExternalStore(subscribeNotices, liveNotices, liveNotices)
  const [layer] = useState(() => document.createElement('div'))
  useLayoutEffect(() => registerToast(TOAST_HOST), [])
  useEffect(() => {
    // No z-index reaches above the browser's top layer, so the notices move into whatever stands there.
    const place = () => moveKept(layer, getTopLayerHost() ?? document.body)
    place()
    const unsubscribe = subscribeTopLayerHost(place)
    return () => {
      unsubscribe()
      layer.remove()
    }
  }, [layer])

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the keyboard where it is.
    <div
      ref={followFooters}
      data-quendal-notices=""
      // A modal dialog hides all else from screen readers; this keeps the notices heard.
      data-radix-aria-hidden-exclude=""
      className="pointer-events-none fixed end-0 bottom-[calc(var(--orvek-notices-bottom,0px)+var(--covered-bottom,0px))] z-2147483647 flex max-h-[60vh] w-full max-w-104 flex-col gap-2 overflow-y-auto p-4 empty:hidden"
      onMouseDown={keepKeyboard}
    >
      <NoticeCards notices={notices} />
    </div>,
    layer,
  )
}
