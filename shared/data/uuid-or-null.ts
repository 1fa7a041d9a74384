import { isUuid } from '@quendal/kit/format'

/** For ids from outside that go into a uuid column, where any other text would fail the whole request. */
export const uuidOrNull = (value: unknown): string | null => (isUuid(value) ? value : null)
