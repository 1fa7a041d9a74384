/*
 * Chooses the words and icons that stand for sections and placed items. The words of a known
 * portal section change from the company's description to a line for its clients, unless the
 * company wrote its own. Icons are looked up by path for sections and by kind for items, each with
 * a fallback.
 */
import { ownValue } from '@quendal/kit/own-value'
import { normalizeLabel } from '../../site-model/texts'
import type { SectionSummary } from '../org-identity'

/** The sections that every portal begins with: what the company is told they are for, and what its clients are told. */
const PORTAL_SECTION_STANDARDS: Readonly<Record<string, { readonly standard: string; readonly line: string }>> = {
  '/portal/messages': { standard: 'conversations between each client and the company', line: 'Talk with our team.' },
  '/portal/documents': {
    standard: 'the files shared with each client',
    line: 'Your documents, and what we ask you to sign.',
  },
  '/portal/billing': { standard: 'the payments each client made', line: 'What you owe us, and paying it.' },
  '/portal/applications': {
    standard: 'the applications a client has sent',
    line: 'Start an application, or open one you have.',
  },
  '/portal/support': { standard: 'how a client gets help', line: 'How to reach us, and answers to common questions.' },
}

/** What a section is for, in the words of whoever opens it. A company's own words win. */
export function sectionPurpose(path: string, purpose: string | null): string | null {
  const known = ownValue(PORTAL_SECTION_STANDARDS, path)
  // 'The payments each client made.' loses its capital and full stop and so equals the standard.
  // The standards above must therefore stay in normalized form, without a final stop, or they
  // would never match.
  const isStandard = !purpose || normalizeLabel(purpose).replace(/\.$/, '') === known?.standard
  return known && isStandard ? known.line : purpose
}

/**
 * Drops entries that only repeat the label: under 'Billing', 'billing ' goes and 'June' stays.
 */
export const previewWithoutLabel = ({ preview, label }: SectionSummary): string[] =>
  preview.filter((entry) => normalizeLabel(entry) !== normalizeLabel(label))

/**
 * Keyed by the exact path, so a page below one of these paths does not inherit its icon.
 */
const SECTION_ICONS: Readonly<Record<string, string>> = {
  '/resources': 'book-open',
  '/forms': 'clipboard-list',
  '/tools': 'calculator',
  '/portal/messages': 'message-square',
  '/portal/documents': 'file-text',
  '/portal/billing': 'receipt',
  '/portal/applications': 'clipboard-check',
  '/portal/support': 'life-buoy',
  '/workspace/dashboard': 'layout-dashboard',
  '/workspace/inbox': 'inbox',
  '/workspace/tasks': 'list-checks',
  '/workspace/time': 'clock',
  '/workspace/directory': 'users',
  '/workspace/docs': 'book-text',
}

/**
 * Several kinds share an icon on purpose of likeness: a form and a capture sheet look the same.
 */
const KIND_ICONS: Readonly<Record<string, string>> = {
  form: 'clipboard-list',
  capture_sheet: 'clipboard-list',
  booking: 'calendar-days',
  applet: 'app-window',
  run_surface: 'app-window',
  dashboard: 'layout-dashboard',
  link: 'link-2',
  portal: 'panels-top-left',
  portal_page: 'panels-top-left',
}

/**
 * A section that a company added itself has no entry and gets the general panel icon.
 */
export const sectionIcon = (path: string): string => ownValue(SECTION_ICONS, path) ?? 'panels-top-left'

/** By the kind of a placed item. */
export const kindIcon = (kind: string): string => ownValue(KIND_ICONS, kind) ?? 'file-text'
