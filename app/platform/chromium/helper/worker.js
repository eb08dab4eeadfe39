// The shell drives this worker from outside; see extension.ts.
