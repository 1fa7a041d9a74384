/*
 * Draws settings in their display forms: labelled rows, a table, a list of answers, status marks
 * and a section with tools. Everything is fixed sample data passed down as props, and no state is
 * held here. The table columns and the long help text are shared constants, used in several places
 * at once.
 */
import { AdvancedCollapsible } from '@quendal/design-system/advanced-collapsible'
import {
  CONFIGURATION_CHOICE_SIZE,
  ConfigurationTable,
  ConfigurationTableRow,
  ConfigurationValueList,
  StatusToken,
} from '@quendal/design-system/configuration'
import { Button } from '@quendal/design-system/control-button'
import { PropertyRow } from '@quendal/design-system/property-row'
import { Textarea } from '@quendal/design-system/textarea'
import { StarGlyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME, work } from '../../samples'

export const title = 'Configurations'

/**
 * The keys tie the table together: each row's cells object is read against them, and the same
 * array goes to the table and to both rows. A renamed key has to be renamed in the cells as well.
 */
const COLUMNS = [
  { key: 'region', label: 'Region', help: 'Where the data lies. It cannot be changed later.' },
  { key: 'plan', label: 'Plan' },
  { key: 'status', label: 'Check' },
]
/**
 * One element used by many rows. That works because a React element is only a description, and
 * each place it is drawn gets its own paragraph.
 */
const LONG_HELP = <p>What people see in the list, and in the title of the window.</p>

export default function Configurations() {
  // Gaps in the data are deliberate cases: the Owner row has neither value nor data, and the first
  // table row has no cell for plan. The text area gets a defaultValue and no change handler, so
  // what is typed is not known to this component and lasts only as long as that text area stays
  // mounted. In the last example the number handed to draw serves as both label and value, so
  // number 7 gives the label Setting 7 and the value 7.
  return (
    <>
      <Example title="Values under their labels" className="grid gap-0">
        <PropertyRow label="Name" value="Northwind" help="As on the contract" meta="2 days ago" />
        <PropertyRow
          label="Address"
          value="1 Harbour Road, Newtown, and more"
          expanded={
            <p>
              1 Harbour Road
              <br />
              Newtown
            </p>
          }
        />
        <PropertyRow label="Fields" data={['Name', 'E-mail', 'Phone', 'City']} help={LONG_HELP} gutter />
        <PropertyRow label="Owner" gutter />
        <PropertyRow label="Key" value={LONG_NAME} mono gutter />
      </Example>
      <Example title="Values beside them" className="grid gap-0">
        <PropertyRow label="Region" value="Europe" source="Import" state="Confirmed" help={LONG_HELP} />
        <PropertyRow label="In columns" layout="columns" value={LONG_NAME} />
        <PropertyRow label="For reading" layout="columns" size="reading" value="A larger text" meta="Draft" />
      </Example>
      <Example title="A table, a list" className="grid gap-3">
        <ConfigurationTable label="Environments" columns={COLUMNS}>
          <ConfigurationTableRow columns={COLUMNS} cells={{ region: 'Europe', status: <StatusToken status="ok" /> }} />
          <ConfigurationTableRow
            columns={COLUMNS}
            cells={{ region: LONG_NAME, plan: 'Large', status: <StatusToken status="error" label="Out of reach" /> }}
          />
        </ConfigurationTable>
        <ConfigurationValueList
          label="Answers"
          entries={[
            { key: 'why', label: 'Why?', value: 'To keep what was agreed in one place.' },
            { key: 'size', label: 'Size', value: <Button className={CONFIGURATION_CHOICE_SIZE}>Medium</Button> },
          ]}
        />
        <div className="flex flex-wrap gap-4">
          {['neutral', 'ok', 'caution', 'error', 'unknown'].map((status) => (
            <StatusToken key={status} status={status} />
          ))}
        </div>
      </Example>
      <Example title="A section with tools" note="What is typed stays, also full screen.">
        <AdvancedCollapsible
          icon={<StarGlyph className="size-4" />}
          title="Instructions"
          onSave={work}
          onReset={() => {}}
        >
          <Textarea aria-label="Instructions" defaultValue="Write short sentences." />
        </AdvancedCollapsible>
      </Example>
      <FiveHundred draw={(number) => <PropertyRow label={`Setting ${number}`} help={LONG_HELP} value={number} />} />
    </>
  )
}
