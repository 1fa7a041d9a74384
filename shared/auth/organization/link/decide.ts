/*
 * Decides what a followed organization link does, from facts already gathered, without reading or
 * switching anything itself. The checks run from no link and unreadable link, through membership
 * and the organization in use, to the person's setting, and the first that applies gives the
 * outcome. The caller carries out the switch and shows the message.
 */
import { ORGANIZATION_LINK_MESSAGES, type OrganizationLinkMessages } from './messages'
import type { OrganizationParam } from './param'

export type OrganizationLinkOutcome =
  | { readonly kind: 'no-link' }
  | { readonly kind: 'refused'; readonly reason: 'malformed' | 'not-a-member'; readonly message: string }
  /** Not a member, but a share admits the person to what the link opens. Nothing switches. */
  | { readonly kind: 'admitted'; readonly organizationId: string }
  | { readonly kind: 'already-current'; readonly organizationId: string }
  /** The person has turned switching off. Nothing switches; a switch is offered. */
  | {
      readonly kind: 'offered'
      readonly organizationId: string
      readonly organizationName: string
      readonly message: string
      readonly actionLabel: string
    }
  | {
      readonly kind: 'honoured'
      readonly organizationId: string
      readonly organizationName: string
      readonly announcement: string | null
    }

export interface LinkPreferences {
  /** On unless it is false. */
  readonly switchWhenALinkAsks?: boolean
  /** The account as "You are signed in as …" names it. */
  readonly signedInAs?: string | null
  readonly messages?: Partial<OrganizationLinkMessages>
}

export interface LinkQuestion extends LinkPreferences {
  readonly param: OrganizationParam
  readonly memberships: readonly { readonly id: string; readonly name: string; readonly slug?: string | null }[]
  readonly currentOrganizationId: string | null
  readonly currentOrganizationName?: string | null
  readonly admittedByAShare?: boolean
}

export function decideOrganizationLink(question: LinkQuestion): OrganizationLinkOutcome {
  const { param, memberships, currentOrganizationId: currentId } = question
  // Given messages replace the defaults one by one, so a page may reword a single sentence.
  const say = { ...ORGANIZATION_LINK_MESSAGES, ...question.messages }
  if (param.kind === 'absent') return { kind: 'no-link' }
  if (param.kind === 'malformed') return { kind: 'refused', reason: 'malformed', message: say.malformed(param.raw) }

  // Ids and slugs are compared without regard to case. Only the stored slug is trimmed and lowered
  // here: `param.slug` must arrive that way, as the parser delivers it.
  const asked = memberships.find(({ id, slug }) =>
    param.kind === 'named'
      ? id.toLowerCase() === param.organizationId.toLowerCase()
      : slug?.trim().toLowerCase() === param.slug,
  )
  if (!asked) {
    // A share is looked up by organization id, so a link that gives only a slug is refused even
    // when `admittedByAShare` is true.
    if (param.kind === 'named' && question.admittedByAShare) {
      return { kind: 'admitted', organizationId: param.organizationId }
    }
    return { kind: 'refused', reason: 'not-a-member', message: say.notAMember(question.signedInAs ?? null) }
  }
  if (asked.id === currentId) return { kind: 'already-current', organizationId: asked.id }

  const linked = { organizationId: asked.id, organizationName: asked.name }
  // Comes before the setting is looked at: with no organization in use there is nothing to be
  // moved from, so the link is followed without an announcement.
  if (!currentId) return { kind: 'honoured', ...linked, announcement: null }
  const current = question.currentOrganizationName ?? memberships.find(({ id }) => id === currentId)?.name ?? null
  // Compared with false so that a setting left undefined counts as on.
  if (question.switchWhenALinkAsks === false) {
    return {
      kind: 'offered',
      ...linked,
      message: say.offer(asked.name, current),
      actionLabel: say.offerAction(asked.name),
    }
  }
  return { kind: 'honoured', ...linked, announcement: say.switched(asked.name, current) }
}
