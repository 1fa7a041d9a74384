/*
 * Lays out what a page shows when it has nothing yet: plain empty states, a front door with
 * several ways to start, cards, invitations, and skeletons for the time of reading. The component
 * holds no state; the examples differ by the props they pass. Two layout strings and two lists at
 * module level are shared between them, so an edit to one of these can change several examples at
 * once.
 */
import { Card } from '@quendal/design-system/card'
import { Button } from '@quendal/design-system/control-button'
import {
  EmptySection,
  EmptySections,
  EmptyState,
  EmptyStateCard,
  InvitationRowLoading,
  RegionSkeleton,
} from '@quendal/design-system/empty-state'
import {
  BoxesGlyph,
  CircleCheckGlyph,
  CopyGlyph,
  FilePlusGlyph,
  PencilGlyph,
  WebhookGlyph,
  ZapGlyph,
} from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { work } from '../../samples'

export const title = 'Empty pages'

/**
 * Fits as many equal columns as have room for 18rem each. With a 16px root and 900px of width,
 * three columns need 3 × 288 + 2 × 16 = 896px, so three fit. `min(18rem,100%)` matters in narrow
 * places: at 250px the column shrinks to 250px and does not overflow. `items-start` lets each card
 * keep its own height.
 */
const GRID = 'grid grid-cols-[repeat(auto-fit,minmax(min(18rem,100%),1fr))] items-start gap-4'
/**
 * For examples that need the full width: children stack, and `items-stretch` widens them. These
 * classes set no `display`, so they count only where the element is already a flex container.
 */
const COLUMN = 'flex-col flex-nowrap items-stretch gap-4'

/**
 * Used twice, as `doors` of the front door and as `points` of the website invitation, so a change
 * to an entry has to suit both. The last entry is disabled yet still carries `onPress`, and has no
 * `tone`, which shows the look without one.
 */
const STARTS = [
  { icon: FilePlusGlyph, title: 'Start empty', line: 'Add columns as you go.', tone: 'primary', onPress: work },
  { icon: CopyGlyph, title: 'Use a template', line: 'Clients, stock or tasks.', tone: 'teal', onPress: work },
  { icon: WebhookGlyph, title: 'Connect a source', line: 'Ask an administrator.', disabled: true, onPress: work },
]

/**
 * Goes only to the invitation with the `site` art; the other invitations are drawn without chips.
 */
const CHIPS = [
  { icon: ZapGlyph, label: 'Live' },
  { icon: PencilGlyph, label: 'Your own words' },
]

/**
 * Optional props are left out on purpose of variety: one invitation has art, label, points and
 * chips, the next only art, the last neither. Only the front door card receives `onButtonClick`.
 * The `cards` skeleton gets no `count`, so it shows the component's own default, and
 * `col-span-full` gives it the whole row of the grid.
 */
export default function EmptyStates() {
  return (
    <>
      <Example title="Empty state" className={GRID}>
        <Card>
          <EmptyState
            icon={<BoxesGlyph />}
            title="No items yet"
            line="What you add to the stock shows up here."
            action={<Button variant="primary">Add an item</Button>}
          />
        </Card>
        <div className="flex flex-col gap-4">
          <Card>
            <EmptyState compact icon={<BoxesGlyph />} title="Nothing matches" />
          </Card>
          <EmptySections title="Not started">
            <EmptySection icon={<ZapGlyph />} title="Numbers" action={<Button>Add</Button>} />
            <EmptySection icon={<FilePlusGlyph />} title="Files" value="None" />
          </EmptySections>
        </div>
      </Example>
      <Example title="Front door" className={COLUMN}>
        <EmptyStateCard
          frontDoor
          icon={BoxesGlyph}
          title="Your first table"
          hint="A table holds records of one kind."
          description="Keep clients, stock or anything else in rows that your team can share."
          buttonText="New table"
          onButtonClick={work}
          doors={STARTS}
          footer="You can change everything later."
        />
      </Example>
      <Example title="Cards" className={GRID}>
        <EmptyStateCard
          icon={FilePlusGlyph}
          title="No documents"
          description="Drop a file here, or write one."
          buttonText="New document"
        />
        <EmptyStateCard
          tone="success"
          icon={CircleCheckGlyph}
          title="All done"
          description="Nothing waits for you."
          buttonText="See what was done"
        />
        <Card padding="sm">
          <EmptyStateCard size="card" icon={ZapGlyph} title="Track a number" buttonText="Add" />
        </Card>
        <Card padding="sm">
          <InvitationRowLoading />
        </Card>
      </Example>
      <Example title="Invitation" className={COLUMN}>
        <EmptyStateCard
          form="invitation"
          art="site"
          artChips={CHIPS}
          label="Website"
          title="Give your clients a front door"
          description="A page of your own, made from what is already here."
          points={STARTS}
          buttonText="Create the site"
        />
        <EmptyStateCard form="invitation" art="mail" title="Write to everyone at once" buttonText="New campaign" />
        <EmptyStateCard form="invitation" title="Keep a list" buttonText="New list" />
      </Example>
      <Example title="While it is read" className={GRID}>
        <RegionSkeleton count={4} twoLine caption="Reading the clients…" />
        <RegionSkeleton shape="form" count={3} />
        <RegionSkeleton shape="cards" className="col-span-full" />
      </Example>
    </>
  )
}
