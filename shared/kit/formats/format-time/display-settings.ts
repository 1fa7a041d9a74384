import { globalSlot } from '../../values/global-slot'
import { DEFAULT_LOCALE, isValidLocale, isValidTimeZone } from './formatters'
import { wallClockInUtc } from './instants'

interface DisplaySettings {
  /** Null is the computer's own zone. */
  readonly zone?: string | null
  /** Null is "en-US". */
  readonly locale?: string | null
}

/**
 * The locales by which the person's computer writes days and numbers. Many use an English system with the formats of their
 * own country.
 */
export interface ComputerFormats {
  readonly days?: string
  readonly numbers?: string
}

/** The page's one record of how dates and numbers are shown. */
export interface DisplayZoneSlot {
  zone: string | null
  locale: string | null
  /** Asked in place of `zone` and `locale` when a page is drawn outside the browser. */
  readRenderZone: (() => string | null | undefined) | null
  readRenderLocale: (() => string | null | undefined) | null
  /** These three are for a writer that has to wait until a page drawn elsewhere has been taken over. */
  settling: boolean
  hydrating: boolean
  pending: DisplaySettings | null
  revision: number
  formats?: ComputerFormats
  readonly listeners: Set<() => void>
  /** What the first paint was made with. */
  rendered?: DisplaySettings
  readingRendered?: boolean
}

export function displayZoneSlot(): DisplayZoneSlot {
  return globalSlot<DisplayZoneSlot>('quendal.design-system.display-time-zone', () => ({
    zone: null,
    locale: null,
    readRenderZone: null,
    readRenderLocale: null,
    settling: false,
    hydrating: false,
    pending: null,
    revision: 0,
    listeners: new Set(),
  }))
}

/**
 * Chooses the page's zone and locale; one that is left out stays. A name the platform refuses counts as null,
 * or it would spoil every date on the page.
 */
export function setDisplaySettings({ zone, locale }: DisplaySettings): void {
  const slot = displayZoneSlot()
  if (zone !== undefined) slot.zone = isValidTimeZone(zone) ? zone : null
  if (locale !== undefined) slot.locale = isValidLocale(locale) ? locale : null
  slot.revision++
  for (const listener of [...slot.listeners]) listener()
}

export function displayLocale(): string {
  return settingInForce('locale', 'readRenderLocale') || DEFAULT_LOCALE
}

export function setComputerFormats(formats: ComputerFormats): void {
  displayZoneSlot().formats = formats
}

/** As whom people type days or numbers: as their computer writes them, also where the page shows all in English. */
export function typingLocale(what: keyof ComputerFormats): string {
  const { locale, formats } = displayZoneSlot()
  // Without any language, the engine calls it "C".
  return [locale, formats?.[what], globalThis.navigator?.language].find(isValidLocale) ?? displayLocale()
}

export function displayTimeZone(): string | null {
  return displayZoneSlot().zone
}

export function displayZoneRevision(): number {
  return displayZoneSlot().revision
}

export function listenDisplayZone(listener: () => void): () => void {
  const { listeners } = displayZoneSlot()
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

/** The formatter options that show this value in the display zone. A text without a zone is shown as it reads. */
export function displayZoneOptions(value?: unknown): { timeZone?: string } {
  const timeZone = settingInForce('zone', 'readRenderZone')
  return timeZone && !wallClockInUtc(value) ? { timeZone } : {}
}

export function settingsDifferFromRendered(): boolean {
  const { rendered, zone, locale } = displayZoneSlot()
  if (!rendered || !hasDocument()) return false
  return (rendered.zone ?? null) !== zone || (rendered.locale ?? null) !== locale
}

/** Runs `read` with the zone and locale of the first paint in force. */
export function withRenderedSettings<Result>(read: () => Result): Result {
  const slot = displayZoneSlot()
  if (!slot.rendered || slot.readingRendered) return read()
  slot.readingRendered = true
  try {
    return read()
  } finally {
    slot.readingRendered = false
  }
}

function settingInForce(name: keyof DisplaySettings, renderReader: 'readRenderZone' | 'readRenderLocale') {
  const slot = displayZoneSlot()
  if (slot.readingRendered && slot.rendered) return slot.rendered[name]
  return (hasDocument() ? null : slot[renderReader]?.()) || slot[name]
}

function hasDocument(): boolean {
  return (globalThis as { document?: unknown }).document !== undefined
}
