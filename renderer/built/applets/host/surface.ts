// The surface of one applet: its actions, and the values that its parts share with the page.
import { type AppletRecord, appletRefusal, toAppletError, workplaceOf } from '@quendal/applets/contract'
import { valueStreamOf } from '@quendal/applets/kit/values/value-stream'
import { hostActionPorts } from '../actions/host-action-ports'
import { pageActionDispatcher } from '../actions/page-actions'
import { recordSaverFor } from '../actions/record-saver'
import { createSurfaceController } from '../surfaces/surface-controller'
import { nameOfPageValue, sharedNameOf } from '../values/shared-names'
import type { AppletHost, AppletHostRoot } from './page-hosts'
import { plainCopy } from './plain-copy'
import type { SurfaceController } from './ports'
import { surfaceNameOf } from './record/from-row'
import { readViewer } from './viewer'

interface SurfaceHost {
  readonly root: AppletHostRoot
  readonly host: Pick<AppletHost, 'appletId' | 'hostId' | 'emit' | 'nav' | 'data' | 'intelligence'>
  record(): Promise<AppletRecord>
}

async function seedValuesOf({ root, host, record }: SurfaceHost): Promise<Record<string, unknown>> {
  const [{ userId, guest, anonymous, activeOrganizationId }, applet] = await Promise.all([readViewer(root), record()])
  const place = await host.nav.current().catch((failure) => {
    root.report({ ...toAppletError(failure), where: 'nav.current' })
    return null
  })
  return {
    viewer: { userId, guest, anonymous: anonymous === true },
    organization: activeOrganizationId,
    record: { id: applet.id, slug: applet.slug, version: applet.version },
    sources: applet.sources.map(({ alias }) => alias),
    route: place && `/${place.path.join('/')}`,
    page: place,
  }
}

export function hostSurface(surfaceHost: SurfaceHost): SurfaceController {
  const { root, host } = surfaceHost
  const { options } = root
  const { pageValues, surfaces } = options
  const controller = createSurfaceController({
    client: options.client,
    organizationIds: async () => (await readViewer(root)).organizationIds,
    viewerId: async () => (await readViewer(root)).userId,
    organizationId: async () => workplaceOf(await readViewer(root), await surfaceHost.record()),
    ports: hostActionPorts(surfaceHost),
    pageActions: pageActionDispatcher(root, host),
    emit: host.emit,
    ...(surfaces?.live && { live: surfaces.live }),
    ...(surfaces?.maxDepth !== undefined && { maxDepth: surfaces.maxDepth }),
    seedValues: () => seedValuesOf(surfaceHost),
    // The page may keep the value.
    storeValue: (name, value) => surface.setValue(name, value),
    surfaceName: surfaceNameOf(host.appletId),
    mintId: root.mintId,
    pending: root.pending,
    records: recordSaverFor(surfaceHost),
  })
  const isGuest = async () => (await readViewer(root)).guest

  function attempt<Result>(where: string, work: () => Result): Result | undefined {
    try {
      return work()
    } catch (failure) {
      root.report({ ...toAppletError(failure), where })
      return undefined
    }
  }

  const stopFollowing = pageValues?.subscribe((name) => {
    const value = attempt('pageValues.read', () => plainCopy(pageValues.read(name))) ?? null
    host.emit(valueStreamOf(nameOfPageValue(name)), value)
  })

  const surface: SurfaceController = {
    ...controller,
    mount: async (name, parentName) =>
      (await isGuest()) ? { ok: true, data: { mountId: `guest:${host.hostId}` } } : controller.mount(name, parentName),
    listActions: async () => ((await isGuest()) ? [] : controller.listActions()),
    runAction: async (name, input, by, runOptions) =>
      (await isGuest())
        ? appletRefusal('sign_in_required', `Sign in to use "${name}".`)
        : controller.runAction(name, input, by, runOptions),
    async getValue(name) {
      const sharedName = sharedNameOf(name)
      if (!pageValues || sharedName === null) return controller.getValue(name)
      const shared = attempt('pageValues.read', () => ({ value: pageValues.read(sharedName) }))
      return shared ? plainCopy(shared.value) : controller.getValue(name)
    },
    async setValue(name, value) {
      const sharedName = sharedNameOf(name)
      if (!pageValues || sharedName === null) return controller.setValue(name, value)
      attempt('pageValues.publish', () => pageValues.publish(sharedName, plainCopy(value)))
    },
    dispose() {
      stopFollowing?.()
      controller.dispose()
    },
  }
  return surface
}
