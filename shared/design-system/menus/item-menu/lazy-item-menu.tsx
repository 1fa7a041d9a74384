import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { runReported } from '@quendal/design-system/press/run-reported'
import { useEffect, useState } from 'react'
import { isLazyMenuPart } from './entries'
import { type ItemMenuPanelProps, type ItemMenuProps, ItemMenuTrigger } from './trigger'

// A plain import: the kit's lazy parts wait for the network, and a menu must open offline too.
const panelModule = createDeferredLoader(async () => (await import('./panel')).ItemMenuPanel)

interface LoadingPanelProps extends Pick<ItemMenuPanelProps, 'open' | 'setOpen'> {
  onLoaded(): void
}

/** Stands for the menu until its code is there. Whoever opened it hears when that can't come. */
function LoadingPanel({ open, setOpen, onLoaded }: LoadingPanelProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening tries anew.
  useEffect(() => {
    let isGone = false
    panelModule.load().then(
      () => isGone || onLoaded(),
      (error: unknown) => {
        if (isGone || !open) return
        setOpen(false)
        void runReported(() => Promise.reject(error))
      },
    )
    return () => {
      isGone = true
    }
  }, [open])
  return null
}

/** An `ItemMenu` whose code is loaded when its trigger is approached, for lists with a menu in every row. */
export function LazyItemMenu(props: ItemMenuProps) {
  const { config } = props
  const [Panel, setPanel] = useState(() => panelModule.current())
  const takePanel = () => setPanel(() => panelModule.current())

  /** Only a head start: the opening loads again, and tells of a failure. */
  function preload(): void {
    panelModule.load().catch(() => {})
    if (isLazyMenuPart(config) && !config.ready()) config.load().catch(() => {})
  }
  return (
    <ItemMenuTrigger
      {...props}
      onApproach={preload}
      isLoading={!Panel}
      drawPanel={(panel) =>
        Panel ? <Panel {...panel} /> : <LoadingPanel open={panel.open} setOpen={panel.setOpen} onLoaded={takePanel} />
      }
    />
  )
}

LazyItemMenu.routeHeaderMenu = true
LazyItemMenu.lazyDataProps = ['config']
