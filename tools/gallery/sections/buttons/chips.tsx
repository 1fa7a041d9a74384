/*
 * Shows chips, switches and inputs in their variants. Three chips share one pressed state, so
 * pressing one of them flips all three, and the fruit chips shrink and refill one list. The
 * switches and inputs get at most a default value and keep their own state from then on.
 */
import { CHIP_TONES, Chip, ChipSet } from '@quendal/design-system/chip'
import { Input } from '@quendal/design-system/control-input'
import { Switch } from '@quendal/design-system/control-switch'
import { StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Chips, switch and input'

/**
 * Both the starting list and what the add chip restores. Removal filters into a new array, so this
 * one stays whole: without Apples the state is `['Pears']`, and adding brings back both.
 */
const FRUIT = ['Apples', 'Pears']

export default function Chips() {
  // True presses Starred and Solid and releases Others, which shows the opposite.
  const [pressed, setPressed] = useState(true)
  const [fruit, setFruit] = useState(FRUIT)
  return (
    <>
      <Example title="Tones">
        <ChipSet>
          {CHIP_TONES.map((tone) => (
            <Chip key={tone} label={tone} tone={tone} />
          ))}
        </ChipSet>
      </Example>
      <Example title="Kinds">
        <Chip label="Starred" icon={<StarGlyph />} pressed={pressed} onClick={() => setPressed(!pressed)} />
        <Chip label="Solid" pressed={pressed} pressedFill="solid" onClick={() => setPressed(!pressed)} />
        <Chip label="Others" pressed={!pressed} onClick={() => setPressed(!pressed)} />
        {fruit.map((name) => (
          <Chip key={name} label={name} onRemove={() => setFruit(fruit.filter((other) => other !== name))} />
        ))}
        <Chip variant="add" label="Fruit" onClick={() => setFruit(FRUIT)} />
        <Chip variant="text" label="Overdue" tone="rose" />
      </Example>
      <Example title="Switch and input" className="gap-3">
        <Switch aria-label="On" defaultChecked />
        <Switch aria-label="Off" />
        <Switch aria-label="Locked" defaultChecked disabled />
        <Input aria-label="Name" placeholder="Name" width="md" />
        <Input aria-label="Amount" defaultValue="1,250.00" numeric fieldWidth="3xl" />
        <Input aria-label="Key" defaultValue="order_total" mono width="md" />
      </Example>
    </>
  )
}
