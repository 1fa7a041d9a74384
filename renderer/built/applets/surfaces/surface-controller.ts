import { appletRefusal } from '@quendal/applets/contract'
import { valueStreamOf } from '@quendal/applets/kit/values/value-stream'
import type { SurfaceController, SurfaceControllerOptions } from '../host/ports'

const NOT_YET = appletRefusal('not_supported', 'Actions cannot be run from an Applet yet.')

/** The surface of one host. It keeps values; its actions are still to come. */
export function createSurfaceController({ emit }: SurfaceControllerOptions): SurfaceController {
  const values = new Map<string, unknown>()
  return {
    mount: async () => NOT_YET,
    async unmount() {},
    getValue: async (name) => values.get(name),
    async setValue(name, value) {
      values.set(name, value)
      emit(valueStreamOf(name), value)
    },
    listActions: async () => [],
    runAction: async () => NOT_YET,
    async completeAction() {},
    awaitPageAction: async () => NOT_YET,
    dispose: () => values.clear(),
  }
}
