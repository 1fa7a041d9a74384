/*
 * Shows the same JSON data as tree, table, schema and path, first through the full viewer and then
 * through the single panes. The viewer takes either a text or a value already parsed, and the
 * opening view is chosen per example. The list of people feeds both halves, so a change to it
 * shows in the viewer's table as well as in the separate panes.
 */
import { RawJsonExplorer } from '@quendal/rich-content/json/explorer'
import { JsonTableView } from '@quendal/rich-content/json/panes/json-table-view'
import { JsonTreeViewer } from '@quendal/rich-content/json/panes/json-tree-viewer'
import { OrvekJson } from '@quendal/rich-content/json/viewer'
import { Example } from '../../example'
import { JSON_SAMPLES } from '../../samples/json-texts'

export const title = 'JSON: trees, tables and paths'

/**
 * The rows are uneven on purpose: home is null, an object or absent, tags and age are missing in
 * places, and one note runs to 180 characters. Ages 36 and 9 would also change places if they were
 * compared as text instead of as numbers.
 */
const PEOPLE = [
  { name: 'Ada', age: 36, isActive: true, tags: ['north', 'wind'], home: null },
  { name: 'Ben', age: 9, isActive: false, home: { city: 'Porto', street: 'Rua das Flores' } },
  { name: 'cleo', isActive: true, note: 'A longer text. '.repeat(12) },
]

export default function JsonTreesAndPaths() {
  // The separate table names five columns and so leaves out note; its caption is typed by hand and
  // must follow any change to the rows or columns. The tree and the explorer stand in boxes of
  // fixed height that clip whatever reaches beyond them.
  return (
    <>
      <Example title="The viewer's own panes" note="Press a value of the tree to select it." className="grid gap-4">
        <OrvekJson
          label="Order"
          text={JSON_SAMPLES.Order()}
          defaultView="tree"
          selectedPath={['customer', 'name']}
          onSelectPath={() => {}}
        />
        <OrvekJson label="People" value={PEOPLE} defaultView="table" />
        <OrvekJson label="Schema" text={JSON_SAMPLES.Schema()} defaultView="schema" />
        <OrvekJson label="Order" text={JSON_SAMPLES.Order()} defaultView="path" />
      </Example>
      <Example title="By themselves" className="grid items-start gap-4 md:grid-cols-2">
        <div className="h-80 min-w-0 overflow-hidden rounded-group border border-border">
          <JsonTreeViewer data={{ people: PEOPLE }} />
        </div>
        <div className="min-w-0 overflow-hidden rounded-group border border-border">
          <JsonTableView
            rows={PEOPLE}
            columns={['name', 'age', 'isActive', 'tags', 'home']}
            caption="3 rows × 5 cols"
          />
        </div>
        <div className="h-80 min-w-0 overflow-hidden rounded-group border border-border md:col-span-2">
          <RawJsonExplorer pageData={{ people: PEOPLE }} withSelect={false} />
        </div>
      </Example>
    </>
  )
}
