// The shell controls this worker from outside; see extension.ts.
