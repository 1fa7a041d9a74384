/*
 * Shows the organization chip in its sizes and states, for changing and for reading. A small
 * wrapper holds the picked organization and passes any further props on, so each example states
 * only what differs. Every chip has its own state, and a pick in one does not move the others.
 */
import { OrganizationChip, type OrganizationChipProps } from '@quendal/design-system/organization-chip'
import { useState } from 'react'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME } from '../../samples'

export const title = 'Organization chips'

/**
 * The order matters: the first is what each chip starts with, and the one at index 2 is used for
 * the long names. The page test presses a control named after the first, so its name has to change
 * in both places.
 */
const ORGANIZATIONS = [
  { id: 'north', name: 'Northwind Traders', abbreviation: 'NWT', isOwn: true },
  { id: 'harbor', name: 'Harbor & Pine', color: 'green' },
  { id: 'long', name: LONG_NAME, color: 'gold' },
]
const SIZES = ['form', 'cell', 'header', 'mark'] as const

/**
 * The props are spread last and win over the defaults, even when they are given as undefined. That
 * is how choices={undefined} takes the choices away. A given organization also hides the state, so
 * a pick there is stored but the chip stays the same.
 */
function Chip(props: Partial<OrganizationChipProps>) {
  const [organization, setOrganization] = useState<OrganizationChipProps['organization']>(ORGANIZATIONS[0])
  return (
    <OrganizationChip
      organization={organization}
      choices={{ organizations: ORGANIZATIONS }}
      onPick={setOrganization}
      {...props}
    />
  )
}

export default function OrganizationChips() {
  return (
    <>
      <Example title="To change">
        {SIZES.map((size) => (
          <Chip key={size} size={size} />
        ))}
        <Chip label="Owner" />
        <Chip busy />
        <Chip organization={null} />
      </Example>
      <Example title="To read" className="gap-4">
        {SIZES.map((size) => (
          <Chip key={size} size={size} choices={undefined} note="Private" reason="Only its owner moves it" />
        ))}
        <Chip organization={null} choices={undefined} />
        <Chip status="Moving…" choices={undefined} />
      </Example>
      <Example title="Long names" className="max-w-72 flex-col items-start">
        <Chip organization={ORGANIZATIONS[2]} />
        <Chip organization={ORGANIZATIONS[2]} nameLines={2} />
        <Chip organization={ORGANIZATIONS[2]} choices={undefined} />
      </Example>
      <FiveHundred draw={() => <Chip size="cell" />} />
    </>
  )
}
