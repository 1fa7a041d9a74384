import { ownValue } from '@quendal/kit/own-value'
import { SITE_ORIGIN } from './site-path'

/** By the status of an electronic signature. */
export const SIGNATURE_STATUS_WORDS: Readonly<Record<string, string>> = {
  pending: 'Waiting',
  sent: 'Waiting',
  delivered: 'Waiting',
  viewed: 'Opened',
  signed: 'Signed',
  completed: 'Signed',
  declined: 'Declined',
}

/** By the kind of a placed item. */
const ITEM_KIND_WORDS: Readonly<Record<string, string>> = {
  form: 'Form',
  file: 'File',
  space: 'Page',
  quick_page: 'Page',
  booking: 'Booking',
  applet: 'Tool',
  esign_envelope: 'Signature',
  portal: 'Portal',
  portal_page: 'Portal',
  dashboard: 'Dashboard',
  capture_sheet: 'Sheet',
  run_surface: 'Tool',
  link: 'Link',
}

export const itemKindWord = (kind: string): string => ownValue(ITEM_KIND_WORDS, kind) ?? 'Page'

type BookingAction = 'approve' | 'decline' | 'move' | 'cancel' | 'check_in' | 'no_show' | 'complete'

export interface BookingStatus {
  readonly label: string
  readonly tone: 'info' | 'neutral' | 'warning' | 'success' | 'danger'
  readonly solid: boolean
  readonly shown: boolean
  readonly actions: readonly BookingAction[]
}

const booking = (
  label: string,
  tone: BookingStatus['tone'],
  look: { readonly solid?: boolean; readonly shown?: boolean },
  ...actions: readonly BookingAction[]
): BookingStatus => ({ label, tone, solid: look.solid ?? false, shown: look.shown ?? true, actions })

export const BOOKING_STATUSES: Readonly<Record<string, BookingStatus>> = {
  requested: booking('Requested', 'info', {}, 'approve', 'decline', 'move'),
  held: booking('Held', 'neutral', {}, 'cancel'),
  awaiting_payment: booking('Awaiting payment', 'warning', {}, 'cancel'),
  booked: booking('Booked', 'success', { solid: true }, 'check_in', 'no_show', 'move', 'cancel'),
  checked_in: booking('Checked in', 'success', { solid: true }, 'complete', 'no_show', 'cancel'),
  completed: booking('Completed', 'neutral', { solid: true }),
  cancelled: booking('Canceled', 'danger', {}),
  no_show: booking('No-show', 'danger', {}),
  expired: booking('Expired', 'neutral', { shown: false }),
}

const siteHost = new URL(SITE_ORIGIN).host.replace(/^www\./, '').replaceAll('.', '\\.')

/** The address of a data table on the platform's web site. Its first group is the table's id. */
export const DATA_TABLE_LINK = new RegExp(
  `^(?:https?://(?:www\\.)?${siteHost})?/data/(?:tables/)?([\\da-f]{8}(?:-[\\da-f]{4}){3}-[\\da-f]{12})/?(?:[?#].*)?$`,
  'i',
)
