// The cards and questions of an agent at work, and what goes along with a message. Pages with a chat use it.
export {}
