import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { globalSlot } from '@quendal/kit/global-slot'
import { registerIdleTask } from '@quendal/kit/idle'
import { toast } from '@quendal/kit/notify'
import type { ArtifactsInWords } from '@quendal/rich-content/artifacts/in-words'
import { loadRichCopy } from '@quendal/rich-content/late-parts'

type CopyBody = Awaited<ReturnType<typeof loadRichCopy>> & { readonly inWords: ArtifactsInWords }

let loading: Promise<CopyBody> | undefined
let loaded: CopyBody | undefined

/** What copies rich content. After a failed load the next call asks again. */
function loadCopyBody(): Promise<CopyBody> {
  loading ??= loadWithRecovery(async () => {
    const [body, { loadArtifactsInWords }] = await Promise.all([
      loadRichCopy(),
      import('@quendal/rich-content/artifacts/in-words'),
    ])
    return { ...body, inWords: await loadArtifactsInWords() }
  }).then(
    (body) => {
      loaded = body
      return body
    },
    (error: unknown) => {
      loading = undefined
      throw error
    },
  )
  return loading
}

/** Copies with it, at once where it is there, since a browser only lets a fresh press copy. It says when it can't load. */
export async function copyWithBody(copy: (body: CopyBody) => Promise<boolean>): Promise<boolean> {
  if (loaded) return copy(loaded)
  let body: CopyBody
  try {
    body = await loadCopyBody()
  } catch (error) {
    console.error('rich-content: the copy body did not load', error)
    toast.error('Nothing was copied', { description: 'A part of this page did not load. Try again.' })
    return false
  }
  return copy(body)
}

const isScheduled = () => globalSlot('quendal.rich-content.copy-body-idle', () => ({ value: false }))

/** Loads it ahead of the first press. */
export function prefetchCopyBody(when: 'idle' | 'now' = 'idle'): void {
  if (loading) return
  if (when === 'now') {
    loadCopyBody().catch((error: unknown) =>
      console.warn('rich-content: the copy body did not preload; the press loads it', error),
    )
    return
  }
  const scheduled = isScheduled()
  if (scheduled.value) return
  scheduled.value = true
  // Nobody is told of a failure here: a press loads again, and tells when that fails.
  registerIdleTask('rich-content.copy-body', 4, () => loadCopyBody().catch(() => {}))
}
