// What a person sees when the store refused a change or a read.
export {
  ArchivedOrganizationNotice,
  type ArchivedOrganizationNoticeProps,
  ArchivedRecordLine,
  RefusalLine,
  type RefusalLineProps,
  RefusalNotice,
  type RefusalNoticeProps,
} from './refusal-notice'
export { type RefusedRead, refusedReads, useRefusedReads } from './refused-reads'
