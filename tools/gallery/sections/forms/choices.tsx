/*
 * Shows selects, radios and number fields with shared values. The chosen fruit drives several
 * selects and both radio lists, and one amount drives two number inputs and the stepper, so a
 * change in one place shows in the others. useServer imitates a search that answers late and can
 * fail, and hands its result to one of the selects.
 */
import { Select, type ServerSearch } from '@quendal/design-system/control-select'
import { SelectTrigger } from '@quendal/design-system/control-select/trigger'
import { NumberInput, NumberStepper } from '@quendal/design-system/number-input'
import { RadioGroup, RadioGroupItem, RadioList } from '@quendal/design-system/radio-group'
import { Select as CompoundSelect, SelectContent, SelectItem, SelectValue } from '@quendal/design-system/select'
import { CheckGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { useRef, useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Selects, radios and numbers'

/**
 * The entries differ on purpose in what they carry: hints, groups, keywords, an icon, a disabled
 * one, and a long label without a group.
 */
const FRUIT = [
  { value: 'apple', label: 'Apple', hint: 'fresh', meta: '12', group: 'Trees' },
  { value: 'pear', label: 'Pear', group: 'Trees', keywords: ['conference'] },
  { value: 'plum', label: 'Plum', group: 'Trees', disabled: true },
  { value: 'strawberry', label: 'Strawberry', group: 'Bushes', icon: <StarGlyph /> },
  { value: 'long', label: LONG_NAME },
]
/**
 * The values run from '0' to '4999' as strings, so each is unique and '7' selects "Order 7".
 */
const MANY = Array.from({ length: 5000 }, (_, index) => ({ value: `${index}`, label: `Order ${index}` }))

/** Answers after a moment, and fails for "x". */
function useServer() {
  const [found, setFound] = useState({ options: MANY.slice(0, 8), searching: false, error: '' })
  // A ref keeps the timer across renders without causing one, so the next query can still cancel
  // it.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const serverSearch: ServerSearch = {
    ...found,
    note: 'The first eight of 5,000',
    // Each query restarts the wait of 800 ms, so only the last of several quick ones is answered.
    // Without the cancelling, an older answer could replace a newer one.
    onQueryChange(query) {
      clearTimeout(timer.current)
      // Keeps the options found before, so the list does not empty while the search runs, and
      // removes an earlier error at once.
      setFound({ ...found, searching: true, error: '' })
      timer.current = setTimeout(() => {
        // Compares letter case too, so 'order' finds nothing. The query '12' finds Order 12, 112
        // and 120 to 125, where the limit of eight ends the list.
        const options = MANY.filter(({ label }) => label.includes(query)).slice(0, 8)
        // No label holds an "x", so that query brings an empty list together with the error.
        setFound({ options, searching: false, error: query === 'x' ? 'The server could not be reached.' : '' })
      }, 800)
    },
  }
  // The options are returned beside serverSearch, because the caller spreads this object straight
  // into the props of a Select.
  return { options: found.options, serverSearch }
}

/**
 * The radio lists take the first four fruits, which leaves out the long name, and put meta in the
 * place of hint: the apple shows '12' instead of 'fresh', and the others have no hint.
 */
export default function Choices() {
  const [fruit, setFruit] = useState('apple')
  // Undefined stands for an empty field. The stepper needs a number and gets 0 in that case. The
  // start value 12 lies above the limit of 10 in the two inputs but within the stepper's 99.
  const [amount, setAmount] = useState<number | undefined>(12)
  const server = useServer()
  // Spread into five selects, which therefore always show the same fruit; what follows the spread
  // sets them apart.
  const select = { value: fruit, onValueChange: setFruit, options: FRUIT }
  return (
    <>
      <Example title="Select">
        <Select {...select} aria-label="Fruit" />
        <Select {...select} aria-label="With a search" searchAt={5} />
        <Select {...select} aria-label="Inline" variant="inline" icon={<StarGlyph />} />
        <Select {...select} aria-label="Lit" tone="success" lit triggerLabel="Ready" icon={<CheckGlyph />} />
        <Select {...select} aria-label="Off" disabled />
        <Select aria-label="From a server" value={null} triggerLabel="Find an order" {...server} />
        <Select aria-label="5,000 options" value="7" options={MANY} searchAt={10} />
        <CompoundSelect defaultValue="a">
          <SelectTrigger aria-label="Compound">
            <SelectValue />
          </SelectTrigger>
          <SelectContent>
            <SelectItem value="a">Compound</SelectItem>
            <SelectItem value="b">Another</SelectItem>
          </SelectContent>
        </CompoundSelect>
      </Example>
      <Example title="Radios" className="grid items-start gap-4 sm:grid-cols-3">
        {['band', 'plain'].map((look) => (
          <RadioList
            key={look}
            aria-label={look}
            look={look}
            value={fruit}
            onChange={setFruit}
            options={FRUIT.slice(0, 4).map(({ meta, ...option }) => ({ ...option, hint: meta }))}
          />
        ))}
        <RadioGroup defaultValue="md" aria-label="Sizes" className="flex items-center">
          {['sm', 'md', 'lg'].map((size) => (
            <RadioGroupItem key={size} size={size} value={size} aria-label={size} />
          ))}
          <RadioGroupItem value="off" disabled aria-label="Off" />
        </RadioGroup>
      </Example>
      <Example title="Numbers" note="Type 1, 2 and a letter: from 0 to 10 only.">
        <NumberInput aria-label="Amount" value={amount} onValueChange={setAmount} min={0} max={10} width="sm" />
        <NumberInput aria-label="Clamped" value={amount} onValueChange={setAmount} min={0} max={10} clamp width="sm" />
        <NumberInput id="price" floatingLabel="Price" look="classic" value={1.5} step={0.1} fieldWidth="5xl" />
        <NumberStepper aria-label="Copies" value={amount ?? 0} onChange={setAmount} min={0} max={99} />
      </Example>
    </>
  )
}
