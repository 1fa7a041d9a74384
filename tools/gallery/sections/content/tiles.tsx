/*
 * Lays out tiles in their variants: as rows, as cards and as a choice of one. The row tiles start
 * from one sample object and override a prop or two after it. Only the choice has state, the name
 * of the chosen tile.
 */
import { HostLink } from '@quendal/design-system/links'
import { FreeTile, Tile } from '@quendal/design-system/tile'
import { MessageSquareGlyph, SettingsGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Tiles'

/**
 * Fits as many columns of at least 14rem as there is room for. With the 0.75rem gap, a 40rem
 * container holds two, as three would need 43.5rem. The inner min() lets a column shrink to 100%
 * where the container is narrower than 14rem; without it the tile would overflow.
 */
const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(min(14rem,100%),1fr))] items-start gap-3'
/**
 * Spread first on each tile, so later props win. Passing line={undefined} therefore takes the
 * second line away.
 */
const ORDERS = { title: 'Orders', line: 'Waiting for an approval', icon: <StarGlyph /> }

export default function Tiles() {
  // Holds one name, so one tile is selected at a time, and clicking the chosen tile again changes
  // nothing.
  const [chosen, setChosen] = useState('Monthly')
  return (
    <>
      <Example title="Rows" className={GRID}>
        <Tile {...ORDERS} onClick={work} end="12" />
        <Tile {...ORDERS} variant="quiet" iconTone="success" />
        <Tile {...ORDERS} disabled />
        <Tile {...ORDERS} danger dashed />
        <Tile {...ORDERS} passive oneLine />
        <Tile {...ORDERS} dense line={undefined} />
        <Tile {...ORDERS} title={LONG_NAME} />
        <Tile {...ORDERS} title={LONG_NAME} wrapTitle={2} />
        <Tile {...ORDERS} asChild variant="quiet">
          <HostLink href="/orders" />
        </Tile>
      </Example>
      <Example title="Cards" className={GRID}>
        <Tile layout="stack" title="Comments" icon={<MessageSquareGlyph />} />
        <Tile layout="adaptive" hero title="Set it up" line="It takes a minute" icon={<SettingsGlyph />} />
        <FreeTile flow="column" expanded selectedTone="success">
          <span>Free content</span>
          <span>in the same frame</span>
        </FreeTile>
      </Example>
      <Example title="A choice" className={GRID}>
        {['Monthly', 'Yearly'].map((name, index) => (
          <Tile
            key={name}
            title={name}
            selected={name === chosen}
            selectedStyle={index === 0 ? 'fill' : 'primary'}
            onClick={() => setChosen(name)}
          />
        ))}
      </Example>
    </>
  )
}
