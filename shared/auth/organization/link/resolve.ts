/*
 * Joins the usual choice of organization with the decision about a link. The rungs choose first,
 * since the decision needs to know the organization in use; then the link may replace that choice
 * or only add its outcome to it.
 */
import { type ChoiceSources, chooseWorkingOrganization, type OrganizationChoice } from '../rungs'
import { decideOrganizationLink, type LinkPreferences, type OrganizationLinkOutcome } from './decide'
import { type OrganizationLink, organizationParamOf, parseOrganizationParam } from './param'

export interface LinkedChoiceSources extends ChoiceSources, LinkPreferences {
  /** A text without "=" is the bare value. */
  readonly link: OrganizationLink
  readonly admittedByAShare?: (organizationId: string) => boolean | Promise<boolean>
}

export interface LinkedChoice extends OrganizationChoice {
  readonly outcome: OrganizationLinkOutcome
}

/** The working organization by the rungs, unless the link asks for another and may have it. */
export async function resolveOrganizationWithLink(sources: LinkedChoiceSources): Promise<LinkedChoice | null> {
  const choice = await chooseWorkingOrganization(sources)
  if (!choice) return null
  const { link, memberships } = sources
  const param =
    typeof link === 'string' && !link.includes('=') ? parseOrganizationParam(link) : organizationParamOf(link)
  const decide = (admittedByAShare: boolean) =>
    decideOrganizationLink({ ...sources, param, currentOrganizationId: choice.organization.id, admittedByAShare })

  // Decided first as if no share existed, so `admittedByAShare` is asked only when an organization
  // id has been refused. If it agrees, the second decision gives `admitted` and the choice stays.
  const outcome = decide(false)
  if (
    outcome.kind === 'refused' &&
    param.kind === 'named' &&
    (await sources.admittedByAShare?.(param.organizationId))
  ) {
    return { ...choice, outcome: decide(true) }
  }
  // Only an honoured link changes the organization; an offered one keeps the rungs' choice.
  const linked = outcome.kind === 'honoured' && memberships.find(({ id }) => id === outcome.organizationId)
  return linked ? { organization: linked, rung: 'link', outcome } : { ...choice, outcome }
}
