import type { AppletError, JobRunKeeper, KeptJobRun } from '@quendal/applets/contract'

/** Where a run is remembered for the time after a reload. */
export interface Keep {
  readonly store: JobRunKeeper
  readonly appletId: string
  readonly key: string
  readonly kept: KeptJobRun
}

/** Notes that nothing is left to do for the run, and why its answer was not saved. */
export async function finishKeep({ store, appletId, key, kept }: Keep, error?: AppletError): Promise<void> {
  const now = await store.read(appletId, key)
  // A newer run may have taken its place.
  if (now?.requestId !== kept.requestId) return
  const failed = error && { code: error.code, message: error.message }
  await store.write(appletId, key, { ...kept, done: true, ...(failed && { failed }) })
}
