/*
 * Shows a picker whose list of categories can grow, along with its footer, locked, loading and
 * disabled forms. Each picker copies the shared starting list into its own state, so a category
 * created in one does not appear in the others. Creating runs through an asynchronous function
 * that either adds the option and returns its value or rejects.
 */
import { CreatablePicker, type CreatablePickerProps } from '@quendal/design-system/creatable-picker'
import { SettingsGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Pickers that grow'

const CATEGORIES = [
  { value: 'food', label: 'Food', group: 'Daily', hint: '12 orders' },
  { value: 'cars', label: 'Cars', group: 'Daily', keywords: 'vehicles' },
  { value: 'rent', label: 'Rent', group: 'Monthly' },
  { value: 'long', label: LONG_NAME, group: 'Monthly', hint: 'A long name' },
]

/**
 * The props are spread last and win over everything set here, the state included: an example that
 * passes `value="food"` is drawn with that value.
 */
function Picker(props: Partial<CreatablePickerProps>) {
  const [categories, setCategories] = useState(CATEGORIES)
  const [value, setValue] = useState<string | null>(null)
  // The name serves as value and label alike: "Travel" becomes an option with the value "Travel"
  // in the group "New".
  async function create(name: string): Promise<string> {
    await work()
    // Thrown after the wait, so the pending state comes first. The promise rejects and the list
    // stays as it was.
    if (name === 'fail') throw new Error('Ask an owner first.')
    setCategories([...categories, { value: name, label: name, group: 'New' }])
    // This is the value of the option just added, by which the caller can refer to it.
    return name
  }
  return (
    <div className="w-64 max-w-full">
      <CreatablePicker
        noun="category"
        placeholder="Category"
        value={value}
        options={categories}
        onSelect={setValue}
        onCreate={create}
        {...props}
      />
    </div>
  )
}

export default function Pickers() {
  return (
    <>
      <Example title="A list that can be extended" note="The name “fail” cannot be created.">
        <Picker />
        <Picker size="default" value="food" />
        <Picker fullValues value="long" />
      </Example>
      <Example title="What stands under the list">
        <Picker
          placeholder="With actions"
          footerActions={[
            { label: 'Rules', icon: <SettingsGlyph />, note: 'They sort what comes in.', onSelect: work },
          ]}
          manageAction={{ label: 'Manage categories', href: 'https://www.example.com' }}
        />
        <Picker
          placeholder="Locked"
          lockedNote="Only owners add categories."
          lockedAction={{ label: 'Ask for one', onSelect: work }}
        />
        <Picker placeholder="Loading" loading value={null} />
        <Picker placeholder="Off" disabled />
      </Example>
    </>
  )
}
