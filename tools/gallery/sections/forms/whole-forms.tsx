/*
 * Shows complete form parts: labeled fields with help and errors, searches, lists of texts, digit
 * codes, and an editor built from a schema. Two small wrappers hold the text of one field or one
 * code each, while the search filter and the structured value live in the page. Examples without a
 * state of their own rely on defaults or fixed props.
 */
import { Input } from '@quendal/design-system/control-input'
import { DigitCodeInput } from '@quendal/design-system/digit-code-input'
import { HelpIcon, LabeledField } from '@quendal/design-system/labeled-field'
import { SearchInput, SidebarSearch } from '@quendal/design-system/search-input'
import { StructuredValueField } from '@quendal/design-system/structured-value-field'
import { TextArrayInput } from '@quendal/design-system/text-array-input'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Forms with their labels, lists and codes'

const TEXT = { type: 'string' }
/**
 * Covers the kinds of value the editor may meet: texts, a number, a boolean, a choice, a list, a
 * nested object and a list of objects. `notes` is an empty schema, which in JSON Schema accepts
 * any value.
 */
const PLACE = {
  type: 'object',
  properties: {
    name: { ...TEXT, description: 'As on the door' },
    price: { type: 'number' },
    open: { type: 'boolean' },
    size: { enum: ['small', 'large'] },
    tags: { type: 'array', items: TEXT },
    address: { type: 'object', properties: { city: TEXT, street: TEXT } },
    people: { type: 'array', items: { type: 'object', properties: { name: TEXT, role: TEXT } } },
    notes: {},
  },
}

/**
 * `name` is the label and also the id that joins it to the input, so it must be unique on the
 * page. The remaining props come after the defaults and can replace them. "Long" passes a count of
 * 12, the length of "Ada Lovelace", against a maximum of 10.
 */
function Field({ name, start = '', ...props }: { name: string; start?: string; error?: string; count?: number }) {
  const [value, setValue] = useState(start)
  return (
    <LabeledField label={name} htmlFor={name} required value={value} maxCount={10} help="As people know it" {...props}>
      <Input
        id={name}
        width="full"
        placeholder="Ada"
        value={value}
        onChange={(event) => setValue(event.target.value)}
      />
    </LabeledField>
  )
}

/**
 * The label is built from `start`, not from the current code, so it keeps its wording while digits
 * change. The starts "123" and "12" show codes of unequal length.
 */
function Code({ start, ...props }: { start: string; invalid?: boolean; disabled?: boolean }) {
  const [code, setCode] = useState(start)
  return <DigitCodeInput label={`Code ${start}`} value={code} onChange={setCode} {...props} />
}

export default function WholeForms() {
  const [filter, setFilter] = useState('Ada')
  // Leaves out price, size, address and more, and Ada has no role, so the editor is also seen with
  // values missing. The type is `unknown` because the shape is described by the schema and not by
  // TypeScript.
  const [place, setPlace] = useState<unknown>({ name: 'Harbor', tags: ['sea', 'ships'], people: [{ name: 'Ada' }] })
  return (
    <>
      <Example title="Fields with all that is said of them" className="grid max-w-md grid-cols-1 gap-4">
        <Field name="Empty" />
        <Field name="Long" start="Ada Lovelace" count={12} />
        <Field name="Wrong" start="?" error="A name has letters" />
        <LabeledField
          label={LONG_NAME.slice(0, 80)}
          optional
          description="Only your team sees it"
          help={<b>Anything</b>}
        >
          <Input width="full" aria-label="Note" defaultValue="" />
        </LabeledField>
        <div>
          <HelpIcon title="About prices" text="With tax.\nIn euros." required onAiAssistance={() => {}} />
        </div>
      </Example>
      <Example title="Searches" className="grid max-w-md grid-cols-1 gap-3">
        <SidebarSearch value={filter} onChange={setFilter} />
        <SearchInput showSubmitButton defaultValue="Orders" />
        <SearchInput showSubmitButton loading aria-label="At work" />
      </Example>
      <Example title="Lists and codes" className="grid max-w-md grid-cols-1 gap-4">
        <TextArrayInput value={['sea', 'ships', LONG_NAME]} onChange={() => {}} aria-label="Tags" />
        <TextArrayInput aria-label="No tags" />
        <Code start="123" />
        <Code start="123456" invalid />
        <Code start="12" disabled />
      </Example>
      <Example title="By a schema" className="grid max-w-xl grid-cols-1">
        <StructuredValueField schema={PLACE} value={place} onChange={setPlace} itemNoun="person" />
      </Example>
    </>
  )
}
