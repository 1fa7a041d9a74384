/*
 * Draws organization and person marks, pickers and disclosures for archived things. A wrapper
 * around the picker holds the active organization and the favourites, so each picker works by
 * itself. The page holds just the number of organizations loaded in the example that fetches more,
 * and the lists are fixed samples.
 */
import {
  ArchivedDisclosure,
  ORGANIZATION_MARK_SIZES,
  OrganizationMark,
  PersonMark,
} from '@quendal/design-system/organization-mark'
import {
  OrganizationPicker,
  type OrganizationPickerProps,
} from '@quendal/design-system/organization-mark/organization-picker'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Organizations'

/**
 * The first four are what the picker with more to load starts with, so the order shows. The two
 * Northwind entries have similar names and are told apart by a distinguisher, and the sandbox is
 * marked as a test fixture.
 */
const FEW = [
  { id: 'harbor', name: 'Harbor & Pine', abbreviation: 'HP', color: 'green', line: 'Client portal' },
  {
    id: 'north',
    name: 'Northwind Traders',
    abbreviation: 'NWT',
    distinguisher: 'Lisbon',
    detail: 'Owner',
    isOwn: true,
  },
  { id: 'north-2', name: 'Northwind', color: 'indigo', distinguisher: 'Porto' },
  { id: 'hebrew', name: 'מאפיית הנמל', color: 'gold' },
  { id: 'long', name: LONG_NAME, detail: 'Administrator' },
  { id: 'sandbox', name: 'Sandbox', isTestFixture: true },
]
/**
 * Eighteen in all: the six above and twelve branches. The fixture test uses the index from 0, so
 * 9, 10 and 11 pass, which are Branch 10 to Branch 12. The branch ids are bare numbers and do not
 * meet the ids above.
 */
const MANY = [
  ...FEW,
  ...Array.from({ length: 12 }, (_, index) => ({
    id: `${index}`,
    name: `Branch ${index + 1}`,
    isTestFixture: index > 8,
  })),
]

/**
 * Later props win, also when undefined, so onToggleFavorite={undefined} gives a picker without
 * that handler, and activeOrganizationId={null} stays null whatever is selected.
 */
function Picker(props: Partial<OrganizationPickerProps>) {
  // These starting ids have to exist in FEW for a row to be active and another to be a favourite.
  const [active, setActive] = useState('north')
  const [favorites, setFavorites] = useState(['north-2'])
  return (
    <div className="w-80 max-w-full rounded-lg border bg-popover p-1.5">
      <OrganizationPicker
        organizations={FEW}
        activeOrganizationId={active}
        favoriteOrganizationIds={favorites}
        onSelect={({ id }) => setActive(id)}
        onToggleFavorite={(id, favorite) =>
          setFavorites(favorite ? [...favorites, id] : favorites.filter((each) => each !== id))
        }
        {...props}
      />
    </div>
  )
}

export default function Organizations() {
  const [shown, setShown] = useState(4)
  // Object.keys gives plain strings, so the size is cast to satisfy the prop type; all the sizes
  // are still drawn, not just sm. Filtering MANY by fixture leaves four entries, the sandbox and
  // three branches.
  return (
    <>
      <Example title="Marks">
        {Object.keys(ORGANIZATION_MARK_SIZES).map((size) => (
          <OrganizationMark key={size} name="Northwind" abbreviation="NWT" size={size as 'sm'} />
        ))}
        {['blue', 'purple', 'red', 'orange', 'gold', 'green', 'teal', 'gray', '#f5d90a'].map((color) => (
          <OrganizationMark key={color} name={color} color={color} size="lg" />
        ))}
        <PersonMark id="ada" name="Ada" label="Ada Lindqvist" />
        <PersonMark label="Someone" />
        <PersonMark id="ben" name="Ben" label="Ben" size={48} />
      </Example>
      <Example
        title="Pickers"
        note="The arrow keys move between rows, and down from the search field."
        className="items-start"
      >
        <Picker />
        <Picker organizations={MANY} onToggleFavorite={undefined} />
        <Picker organizations={MANY} look="menu" hideHeading />
        <Picker
          organizations={FEW.slice(0, shown)}
          more={{
            // The query is ignored, so typing does not narrow the list from this side.
            onQueryChange: () => {},
            hasMore: shown < FEW.length,
            loadingMore: false,
            total: FEW.length,
            // Loads everything in one step: shown goes from 4 to 6, hasMore becomes false, and
            // loadingMore never needs to be true.
            onLoadMore: () => setShown(FEW.length),
          }}
        />
      </Example>
      <Example title="Without organizations" className="items-start">
        <Picker loading />
        <Picker loadFailed />
        <Picker organizations={[]} />
        <Picker organizations={MANY.filter(({ isTestFixture }) => isTestFixture)} activeOrganizationId={null} />
      </Example>
      <Example title="What was put away" className="*:w-full">
        <ArchivedDisclosure noun="projects" count={2} defaultOpen>
          <p className="px-1.5">The old catalogue</p>
        </ArchivedDisclosure>
        <ArchivedDisclosure noun="invoices" count={0} />
      </Example>
    </>
  )
}
