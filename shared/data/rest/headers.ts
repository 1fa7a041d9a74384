/** Declares the test run that a request belongs to. The database fills `test_run_id` from nothing else. */
export const TEST_RUN_HEADER = 'x-orvek-test-run'

/** Says who made a write. It comes back as the `op_id` of the write's change notice. */
export const OP_ID_HEADER = 'x-orvek-op-id'

export type RequestHeaders = Readonly<Record<string, string>>
