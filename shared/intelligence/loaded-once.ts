import { loadWithRecovery } from '@quendal/kit/chunk-loading'

/** Loads on first use. A load that has failed is tried again on the next. */
export function loadedOnce<Loaded>(load: () => Promise<Loaded>): () => Promise<Loaded> {
  let loading: Promise<Loaded> | undefined
  return () => {
    loading ??= loadWithRecovery(load).catch((failure) => {
      loading = undefined
      throw failure
    })
    return loading
  }
}
