// Runs agents: sends a message, reads the answer as it streams in, and stops, resumes or queues it. It draws nothing.
// `agents-ui` and pages with a chat use it, one module at a time.
export {}
