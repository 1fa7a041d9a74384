/*
 * Prints the results of the formatting functions in two tables, one that varies by language and
 * time zone and one that does not. The display setting is shared by the whole page, so the first
 * table is worked out at module load by switching the setting four times and then restoring it.
 * Rendering only reads the finished texts. The order of the constants matters, since the later
 * ones call or read the earlier ones while the module loads.
 */
import { formatFieldValue } from '@quendal/design-system/value-formats'
import { formatBytes, formatCount, formatMoney, formatPercent, humanizeLabel, initialsOf } from '@quendal/kit/format'
import {
  displayTimeZone,
  displayZoneSlot,
  formatDateTime,
  formatDuration,
  formatRelativeTime,
  setDisplaySettings,
  zoneText,
} from '@quendal/kit/format-time'
import { Example } from '../../example'

export const title = 'Formats'

/**
 * Chosen so that zones disagree on the day: it is 15:00 on 5 March in New York and 05:00 on 6
 * March in Tokyo.
 */
const MOMENT = '2025-03-05T20:00:00Z'
/**
 * A fixed present, 37 hours after the moment above, so the relative times do not change from day
 * to day.
 */
const NOW = Date.parse('2025-03-07T09:00:00Z')

/**
 * Four pairs, with both zones of en-US before those of de-DE; this is also the order of the table
 * columns.
 */
const SETTINGS = ['en-US', 'de-DE'].flatMap((locale) =>
  ['America/New_York', 'Asia/Tokyo'].map((zone) => ({ locale, zone })),
)

/**
 * Keeps only the text of the result. Where the reason for a refusal is wanted, as in the last
 * entry of EVERYWHERE, formatFieldValue is called directly.
 */
const stored = (value: unknown, id: string, options = {}) => formatFieldValue(value, { id, options }).text

/**
 * Functions rather than texts, because each has to run again under every display setting. A plain
 * value would be worked out once, under the page's own setting.
 */
const BY_SETTING: Record<string, () => string | null> = {
  'A moment': () => formatDateTime(MOMENT),
  'With its zone': () => zoneText(MOMENT, displayTimeZone(), 'clock'),
  'In the business zone': () => stored(MOMENT, 'datetime', { businessZone: 'Europe/London' }),
  'A day, in any zone': () => stored('2025-03-05', 'date'),
  'A time of day': () => stored('14:30', 'time'),
  'A range': () => stored({ from: '2025-03-05', to: '2025-03-07' }, 'date'),
  'Relative time': () => formatRelativeTime(MOMENT, { now: NOW, style: 'intl' }),
  'A count': () => formatCount(1_234_567),
  // The amount is in minor units: 123,450 cents are 1,234.50 euros.
  Money: () => formatMoney(123_450, { currency: 'EUR', unit: 'minor' }),
  'A stored percent': () => stored(45.5, 'percent'),
  'A size': () => stored(1.5, 'measure', { unit: 'rem' }),
}

/**
 * Worked out once, before the settings are switched below. The inputs are easy to check by hand:
 * 3,725,000 ms is 1 hour, 2 minutes and 5 seconds; 1,572,864 is 1.5 × 1024 × 1024; and 0.004 is
 * 0.4 percent.
 */
const EVERYWHERE = {
  'Relative time': formatRelativeTime(MOMENT, { now: NOW }),
  Durations: (['clock', 'compact', 'long'] as const).map((style) => formatDuration(3_725_000, { style })).join(' · '),
  Bytes: formatBytes(1_572_864),
  'A compact count': formatCount(12_345, { style: 'compact' }),
  'A small share': formatPercent(0.004),
  'The key api_urls': humanizeLabel('api_urls'),
  'Dr. Ada King Lovelace': initialsOf('Dr. Ada King Lovelace', { dropHonorifics: true }),
  'A type style': stored({ font: 'Inter', weight: 600, size: 14, lineHeight: 20 }, 'type_style'),
  'A refused value': formatFieldValue('soon', { id: 'date' }).reason,
}

/** A page has one display setting, so each is put in force for a moment and the page's own is put back. */
function writeColumns() {
  // Takes the two values out before the first switch, so that they can be put back at the end.
  const { zone, locale } = displayZoneSlot()
  const columns = SETTINGS.map((settings) => {
    setDisplaySettings(settings)
    // The writers must run here, while this setting is in force. Their results follow the key
    // order of BY_SETTING, which the table relies on to find a text by row number.
    return { name: `${settings.locale}, ${settings.zone}`, texts: Object.values(BY_SETTING).map((write) => write()) }
  })
  // Nothing is awaited between the first switch and this line, so no other task runs under a
  // borrowed setting.
  setDisplaySettings({ zone, locale })
  return columns
}

/**
 * Runs once at load, so a later change of the page's setting does not touch these columns.
 */
const COLUMNS = writeColumns()

const TABLE = 'text-start text-callout tabular-nums [&_td]:pe-5 [&_th]:py-1 [&_th]:pe-5 [&_th]:text-start'
const ROW = 'border-border border-t'
const ROW_NAME = 'font-normal text-label-secondary'

export default function Formats() {
  return (
    <>
      <Example title="In two languages and two zones" className="overflow-x-auto">
        <table className={TABLE}>
          <thead>
            <tr>
              <th scope="col">What</th>
              {COLUMNS.map(({ name }) => (
                <th key={name} scope="col">
                  {name}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {Object.keys(BY_SETTING).map((what, row) => (
              <tr key={what} className={ROW}>
                <th scope="row" className={ROW_NAME}>
                  {what}
                </th>
                {COLUMNS.map(({ name, texts }) => (
                  <td key={name}>{texts[row]}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </Example>
      <Example title="The same everywhere">
        <table className={TABLE}>
          <tbody>
            {Object.entries(EVERYWHERE).map(([what, text]) => (
              <tr key={what} className={ROW}>
                <th scope="row" className={ROW_NAME}>
                  {what}
                </th>
                <td>{text}</td>
              </tr>
            ))}
          </tbody>
        </table>
      </Example>
    </>
  )
}
