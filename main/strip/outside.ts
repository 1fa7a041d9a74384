import type { ListedApp, PersonList } from '../app-list'
import { appKey } from '../pointer'
import type { Services } from '../services'

// Without an organization, an app is the person's own, or somebody has shared theirs.
const isOwn = ({ company, companyMember, section }: ListedApp): boolean =>
  company === '' ? section?.trim().toLowerCase() !== 'shared' : companyMember === true

/** Tells by its key whether neither the person nor an organization of theirs has made an app. */
export function outsideJudge(
  personList: Pick<PersonList, 'yourApps' | 'yourApp'>,
  installed: Services['installed'],
): (key: string) => boolean {
  const listed = personList.yourApps()
  const companyIdOf = (key: string) => installed.get(key)?.answer?.companyId
  const ownCompanies = new Set(listed.filter(isOwn).map(({ id }) => companyIdOf(appKey(id))))
  const hasOrganization = listed.some(({ companyMember }) => companyMember)

  return (key) => {
    const app = personList.yourApp(key)
    const kind = app ? app.kind : installed.get(key)?.answer?.kind
    // Whoever is only a company's client would be told so above each of its portals.
    if (kind === 'portal' && !hasOrganization) return false
    if (app) return !isOwn(app)
    const companyId = companyIdOf(key)
    // Before the list is there, as without a network, nobody knows: the app may be one of their own.
    return listed.length > 0 && Boolean(companyId) && !ownCompanies.has(companyId)
  }
}
