// What somebody saves in a stranger's applet lies in tables of their own. Once they have joined its organization, it shows them that
// one's tables instead, and all that they had there would seem to be lost.
import type { OrganizationContext } from '@quendal/auth/organization'
import { toast } from '@quendal/kit/notify'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { inQuotes } from '@quendal/kit/text-direction'
import type { AppletHostOptions } from '../applets/host/options'
import { organizationNameIn } from '../organization-name'
import { keptNameOf } from './keepers'

interface FormerTable {
  readonly name: string
  readonly organizationId: string
}

/** Remembers the person's own tables, and says once where they are when the applet shows others in their place. */
export function tellingOfFormerTables(
  userId: string,
  organization: Pick<OrganizationContext, 'snapshot'>,
  storage = pageStorage('localStorage'),
): NonNullable<AppletHostOptions['onVisitorTables']> {
  return (appletId, tables) => {
    const kept = keptNameOf(userId, appletId, 'own tables')
    const own = tables?.flatMap(({ name = '', own }): FormerTable[] => (own ? [{ name, ...own }] : [])) ?? []
    if (own.length > 0) nullIfThrown(() => storage?.setItem(kept, JSON.stringify(own)))
    const former = tables ? null : storedJson(storage, kept)
    if (!Array.isArray(former)) return
    storage?.removeItem(kept)
    const places = former.map(({ name, organizationId }: FormerTable) => {
      const home = organizationNameIn(organization.snapshot(), organizationId)
      return [inQuotes(name || 'Untitled'), ...(home ? [home] : [])].join(' of ')
    })
    toast.info('What you saved here before you joined', {
      description: `It is still there, in ${new Intl.ListFormat('en').format(places)}.`,
      duration: Number.POSITIVE_INFINITY,
    })
  }
}
