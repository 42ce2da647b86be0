/** A chat room's id, or any other name under which connections gather. */
export type Room = number | string;

/** Which connections are in which rooms. A connection may be in several. */
export class SocketRooms<Client> {
  /** Each connection's rooms, in the order of joining. Ids arrive as numbers and as text. */
  private readonly byClient = new Map<Client, Set<string>>();

  /** Joining a room again makes it the one joined last. */
  join(client: Client, room: Room): void {
    const rooms = this.byClient.get(client) ?? new Set();
    rooms.delete(String(room));
    this.byClient.set(client, rooms.add(String(room)));
  }

  leave(client: Client, room: Room): void {
    this.byClient.get(client)?.delete(String(room));
  }

  leaveAll(client: Client): void {
    this.byClient.delete(client);
  }

  has(client: Client, room: Room): boolean {
    return this.byClient.get(client)?.has(String(room)) ?? false;
  }

  clientsIn(room: Room): Client[] {
    return [...this.byClient.keys()].filter((client) => this.has(client, room));
  }

  /** The room that events without a room of their own are meant for. */
  lastOf(client: Client): string | undefined {
    return [...(this.byClient.get(client) ?? [])].at(-1);
  }
}
