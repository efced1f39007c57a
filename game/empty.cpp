// An empty type, without any data or behaviour of its own.
struct Nothing {};
