import type { SaveOrganization } from '@quendal/data'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { toast } from '@quendal/kit/notify'
import { useHomeOfSaves } from '@quendal/rich-content/contexts/home'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'

interface HostFailure {
  /** For the log. */
  readonly said: string
  readonly title: string
  onClose(): void
}

/** What the application gives an import; nothing until it has come. Without it the import closes. */
export function useImportHost<Host extends { readonly organization?: SaveOrganization }>(
  load: () => unknown,
  failure: HostFailure,
): Host | undefined {
  const [loaded, setLoaded] = useState<{ readonly load: unknown; readonly host: Host }>()
  const fail = useEffectEvent((error: unknown) => {
    console.error(failure.said, error)
    toast.error(failure.title, { description: peopleErrorSentence(error, undefined, { card: true }) })
    failure.onClose()
  })
  useEffect(() => {
    let isCurrent = true
    // Not before the next moment: a dialog that is gone at once has nothing loaded for it.
    async function loadHost(): Promise<void> {
      await undefined
      if (!isCurrent) return
      try {
        const host = (await load()) as Host
        if (isCurrent) setLoaded({ load, host })
      } catch (error) {
        if (isCurrent) fail(error)
      }
    }
    void loadHost()
    return () => {
      isCurrent = false
    }
  }, [load])
  const host = loaded?.load === load ? loaded.host : undefined
  const organizationId = useHomeOfSaves()
  return useMemo(() => {
    if (!host || !organizationId) return host
    return { ...host, organization: () => ({ organizationId, organizationFrom: 'the application around the content' }) }
  }, [host, organizationId])
}
