import type { MemberOrganization, OrganizationContext } from '@quendal/auth/organization'
import { OrganizationChip } from '@quendal/design-system/organization-chip'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { useIsMobile } from '@quendal/kit/media-query'
import { useState, useSyncExternalStore } from 'react'

interface OrganizationSwitchProps {
  /** For a page that names the organization already. */
  onlyMark?: boolean
  /** For the page of a stranger, which finds out whose logo has just been loaded around it. */
  inLetters?: boolean
  organization: Pick<OrganizationContext, 'subscribe' | 'snapshot' | 'switchTo'>
}

/** Shows in which organization the person works, and lets them work in another. */
export function OrganizationSwitch({ organization, onlyMark, inLetters }: OrganizationSwitchProps) {
  const {
    status,
    organization: current,
    memberships,
  } = useSyncExternalStore(organization.subscribe, organization.snapshot)
  const [awaited, setAwaited] = useState<string | null>(null)
  const [problem, setProblem] = useState<string | null>(null)
  const isNarrow = useIsMobile()
  if (status === 'none' || status === 'idle') return null
  const drawn = (one: MemberOrganization) => (inLetters ? { ...one, logoUrl: null } : one)

  async function switchTo({ id }: Pick<MemberOrganization, 'id'>): Promise<void> {
    setAwaited(id)
    setProblem(null)
    try {
      await organization.switchTo(id)
    } catch (failure) {
      console.error('company-app: switching the organization failed', failure)
      // The page works in it all the same when only the account didn't take note, and nobody can do anything about that.
      if (organization.snapshot().organization?.id !== id) setProblem(peopleErrorSentence(failure))
    } finally {
      setAwaited((now) => (now === id ? null : now))
    }
  }

  return (
    <div data-built-organization="" className="flex min-w-0 flex-col items-end">
      <OrganizationChip
        // Beside a site's own mark and menu a phone-sized window has no room for the name.
        size={onlyMark || isNarrow ? 'mark' : 'header'}
        align="end"
        organization={current && drawn(current)}
        choices={{
          organizations: memberships.flatMap((one) =>
            one.archivedAt ? [] : { ...drawn(one), distinguisher: one.slug },
          ),
          loading: status === 'resolving',
          loadFailed: status === 'error',
        }}
        onPick={(picked) => void switchTo(picked)}
        busy={awaited !== null && awaited !== current?.id}
      />
      {problem && (
        <p role="alert" data-built-organization-problem="" className="text-caption text-destructive-ink">
          {problem}
        </p>
      )}
    </div>
  )
}
