// The drill's pieces in a table. They load with the first table that has a drill, all at once.
import { clientLazy } from '@quendal/kit/lazy'

export const LazyDrillPanel = clientLazy(async () => (await import('./drill-panel')).DrillPanel)
export const LazyToolbarTrail = clientLazy(async () => (await import('./toolbar-drill')).ToolbarDrillTrail)
export const LazyToolbarControls = clientLazy(async () => (await import('./toolbar-drill')).ToolbarDrillControls)

export async function loadDrill() {
  const [{ useDrilledSettings }] = await Promise.all([
    import('./use-drilled-settings'),
    LazyDrillPanel.preload(),
    LazyToolbarTrail.preload(),
    LazyToolbarControls.preload(),
  ])
  return useDrilledSettings
}
