export { isUuid as isRecordUuid } from '@quendal/kit/format'
export { RecordId, type RecordIdProps } from './record-id'
export { type RecordIdNotify, useRecordIdNotify } from './use-record-id-notify'
