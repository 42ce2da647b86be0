import type { Socket } from 'socket.io-client';

type Listener = (...args: unknown[]) => void;

/** Stands in tests for a client socket and for the server behind it. */
export class FakeSocket {
  /** The client itself will try to connect again. */
  active = true;
  auth?: unknown;
  closed = false;
  connects = 0;
  readonly emitted: { name: string; args: unknown[] }[] = [];
  private listeners: { name: string; listener: Listener }[] = [];

  /** What the code under test takes for the client's socket. */
  get client(): Socket {
    return this as unknown as Socket;
  }

  on(name: string, listener: Listener): void {
    this.listeners.push({ name, listener });
  }

  off(name?: string, listener?: Listener): void {
    this.listeners = this.listeners.filter(
      (one) => (name && one.name !== name) || (listener && one.listener !== listener),
    );
  }

  emit(name: string, ...args: unknown[]): void {
    this.emitted.push({ name, args });
  }

  connect(): void {
    this.connects++;
  }

  disconnect(): void {
    this.closed = true;
    this.receive('disconnect');
  }

  /** Names of what was emitted, in order. */
  get names(): string[] {
    return this.emitted.map(({ name }) => name);
  }

  payload(name: string): unknown {
    return this.emitted.findLast((one) => one.name === name)?.args[0];
  }

  /** The server sends an event. */
  receive(name: string, ...args: unknown[]): void {
    const now = this.listeners.filter((one) => one.name === name);
    now.forEach(({ listener }) => listener(...args));
  }

  /** The server answers the last emission of that name. */
  answer(name: string, ...values: unknown[]): void {
    const args = this.emitted.findLast((one) => one.name === name)?.args;
    (args?.at(-1) as Listener)(...values);
  }
}
