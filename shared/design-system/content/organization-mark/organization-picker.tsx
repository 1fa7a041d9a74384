import { Button } from '@quendal/design-system/control-button'
import { ErrorBox } from '@quendal/design-system/errors'
import { MAX_HEIGHT_EXTENTS } from '@quendal/design-system/extents'
import { SearchField } from '@quendal/design-system/fields'
import { Skeleton } from '@quendal/design-system/loaders'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { isImeKey } from '@quendal/kit/keys'
import { inQuotes } from '@quendal/kit/text-direction'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type KeyboardEvent, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { ArchivedDisclosure } from './archived-disclosure'
import { LoadMoreRow, type MoreOrganizations } from './load-more-row'
import {
  matchesOrganizationQuery,
  orderOrganizationsForPicker,
  organizationsOfLikeName,
  type PickerOrganization,
} from './picker-order'
import { OrganizationRows, type PickerRowsContext } from './picker-rows'

export interface OrganizationPickerProps {
  organizations: readonly PickerOrganization[]
  activeOrganizationId?: string | null
  favoriteOrganizationIds?: readonly string[]
  /** Stand first, in this order. */
  leadingOrganizationIds?: readonly string[]
  loading?: boolean
  loadFailed?: boolean
  onSelect(organization: PickerOrganization): unknown
  onToggleFavorite?(id: string, favorite: boolean): unknown
  hideHeading?: boolean
  look?: PickerRowsContext['look']
  /** Lists test organizations among the others. */
  fixturesExpanded?: boolean
  /** The number of organizations from which there is a search field. */
  searchAt?: number
  more?: MoreOrganizations
}

const SEARCH_AT = 9
const NO_IDS: readonly string[] = []

const LINE_CLASS = 'wrap-anywhere px-2 py-1 text-callout text-muted-foreground'

const SCROLLER_CLASS = `${MAX_HEIGHT_EXTENTS.md} overflow-y-auto overscroll-contain p-0.5`

/** The list from which a person picks the organization to work in. It reports what was picked, and switches nothing. */
export function OrganizationPicker({
  organizations,
  activeOrganizationId: activeId,
  favoriteOrganizationIds = NO_IDS,
  leadingOrganizationIds = NO_IDS,
  loading = false,
  loadFailed = false,
  onSelect,
  onToggleFavorite,
  hideHeading = false,
  look = 'default',
  fixturesExpanded = false,
  searchAt = SEARCH_AT,
  more,
}: OrganizationPickerProps) {
  const picker = useRef<HTMLDivElement>(null)
  // Nothing until the person has searched.
  const [typed, setTyped] = useState<string>()
  // Nothing until the person has opened or closed them.
  const [fixturesOpened, setFixturesOpened] = useState<boolean>()
  const alikeIds = useMemo(() => organizationsOfLikeName(organizations), [organizations])

  const query = typed?.trim() ?? ''
  const ordered = orderOrganizationsForPicker(organizations, favoriteOrganizationIds, activeId, leadingOrganizationIds)
  const found = more ? ordered : ordered.filter((organization) => matchesOrganizationQuery(organization, query))
  const isMain = ({ id, isTestFixture }: PickerOrganization) =>
    fixturesExpanded || id === activeId || leadingOrganizationIds.includes(id) || !isTestFixture
  const main = found.filter(isMain)
  const fixtures = found.filter((organization) => !isMain(organization))
  const fixturesOpen = fixturesOpened ?? (main.length === 0 && !query)
  const searchesFrom = isFiniteNumber(searchAt) && searchAt > 0 ? searchAt : SEARCH_AT

  const context: PickerRowsContext = {
    look,
    activeId,
    favoriteIds: new Set(favoriteOrganizationIds),
    alikeIds,
    onSelect,
    onToggleFavorite,
  }

  const firstOption = () => picker.current?.querySelector<HTMLElement>('[role="option"]')

  function search(text: string) {
    setTyped(text)
    more?.onQueryChange(text)
  }

  function keepTypingInField(event: KeyboardEvent) {
    const key = isImeKey(event) ? undefined : event.key
    if (key === 'Escape' || key === 'Tab') return
    event.stopPropagation()
    const option = key === 'ArrowDown' && firstOption()
    if (!option) return
    event.preventDefault()
    option.focus()
  }

  function showFixtures() {
    flushSync(() => setFixturesOpened(true))
    // The button has gone with the keyboard on it.
    firstOption()?.focus()
  }

  function contents() {
    if (loading) {
      return (
        <div role="status" aria-busy aria-label="Loading organizations" className="flex flex-col gap-1">
          <Skeleton height="control" width="full" />
          <Skeleton height="control" width="full" />
        </div>
      )
    }
    if (loadFailed) {
      return (
        <ErrorBox
          className={LINE_CLASS}
          message="Could not load organizations."
          operation="Load your organizations"
          origin="design-system/OrganizationPicker"
        />
      )
    }
    // Once the person searches on the server, an empty list says nothing about the account.
    if (organizations.length === 0 && !(more && typed !== undefined)) {
      return (
        <p className={LINE_CLASS}>
          Your account is not a member of any organization. Ask an administrator to add you to one.
        </p>
      )
    }
    return (
      <>
        {(more || organizations.length >= searchesFrom) && (
          // biome-ignore lint/a11y/noStaticElementInteractions: a menu around the picker would take the presses.
          <div
            data-slot="organization-picker-search"
            onPointerDown={stopPropagation}
            onClick={stopPropagation}
            onKeyDown={keepTypingInField}
          >
            <SearchField
              width="full"
              placeholder="Search organizations"
              aria-label="Search organizations by name or abbreviation"
              autoComplete="off"
              spellCheck={false}
              value={typed ?? ''}
              onChange={(event) => search(event.target.value)}
            />
          </div>
        )}
        {found.length === 0 && query && (
          <p role="status" data-slot="organization-picker-no-match" className={LINE_CLASS}>
            No organization matches {inQuotes(query)}.
          </p>
        )}
        {main.length === 0 && fixtures.length > 0 && (
          <p role="status" data-slot="organization-picker-only-fixtures" className={LINE_CLASS}>
            {query ? (
              <>
                {fixtures.length === 1
                  ? `1 match for ${inQuotes(query)} is in your test organizations`
                  : `All ${fixtures.length} matches for ${inQuotes(query)} are in your test organizations`}
                {fixturesOpened ? (
                  ', listed below.'
                ) : (
                  <>
                    {' — '}
                    <Button
                      variant="link"
                      placement="inline"
                      underlined
                      data-slot="organization-picker-show-fixtures"
                      onClick={showFixtures}
                    >
                      show them
                    </Button>
                    .
                  </>
                )}
              </>
            ) : (
              `Every organization you belong to is a test organization — all ${fixtures.length} are below.`
            )}
          </p>
        )}
        {(main.length > 0 || more?.hasMore) && (
          <div className={SCROLLER_CLASS}>
            {main.length > 0 && <OrganizationRows label="Organizations" organizations={main} context={context} />}
            {more?.hasMore && <LoadMoreRow look={look} more={more} shown={organizations.length} />}
          </div>
        )}
        {fixtures.length > 0 && (
          <ArchivedDisclosure
            label="Test organizations"
            count={fixtures.length}
            open={fixturesOpen}
            onOpenChange={setFixturesOpened}
          >
            <div className={SCROLLER_CLASS}>
              <OrganizationRows label="Test organizations" organizations={fixtures} context={context} />
            </div>
          </ArchivedDisclosure>
        )}
      </>
    )
  }

  return (
    <div ref={picker} data-slot="organization-picker" className="flex min-w-0 flex-col gap-1">
      {!hideHeading && <p className="px-2 pt-1 font-medium text-callout text-muted-foreground">Organization</p>}
      {contents()}
    </div>
  )
}
