/*
 * Stores song lists in three tables: the lists, their members with a collapsed flag each, and
 * their items with a position. Items are kept by id alone, so one whose song or medley is gone
 * stays in the list while `entries` and `nameLengths` leave it out. Writes need a surrounding
 * `Database.change`; they touch the list, and also the users who lose it, so that listeners hear
 * of both.
 */
import type { SongListSortMethod } from "../../types/SongList";
import type { Database } from "./Database";
import { indexEntry, type IndexEntry, type IndexRow } from "./Songs";

export interface StoredList {
  _id: string;
  ownerId: string;
  name: string;
  sortMethod: SongListSortMethod;
  publiclyEditable: boolean;
  createdAt: Date;
}

export interface ListEntry extends IndexEntry {
  isMedley: boolean;
}

interface ListRow {
  id: string;
  owner: string;
  name: string;
  sort_method: SongListSortMethod;
  editable: number;
  created: number;
}

const columns = "lists.id, owner, name, sort_method, editable, created";

export class Lists {
  constructor(private readonly database: Database) {}

  find(id: string): StoredList | undefined {
    const row = this.database.row<ListRow>(`SELECT ${columns} FROM lists WHERE id = ?`, id);
    return row && storedList(row);
  }

  /** The lists the user is a member of; owners are members of their own. */
  ofMember(user: string): (StoredList & { collapsed: boolean })[] {
    return this.database
      .rows<ListRow & { collapsed: number }>(
        `SELECT ${columns}, collapsed FROM list_members JOIN lists ON lists.id = list_members.list
         WHERE user = ?`,
        user,
      )
      .map((row) => ({ ...storedList(row), collapsed: row.collapsed === 1 }));
  }

  ownedBy(user: string): string[] {
    return this.database
      .rows<{ id: string }>("SELECT id FROM lists WHERE owner = ?", user)
      .map(({ id }) => id);
  }

  members(id: string): string[] {
    return this.database
      .rows<{ user: string }>("SELECT user FROM list_members WHERE list = ?", id)
      .map(({ user }) => user);
  }

  /** The user's own entry among the list's members. */
  membership(id: string, user: string): { collapsed: boolean } | undefined {
    const row = this.database.row<{ collapsed: number }>(
      "SELECT collapsed FROM list_members WHERE list = ? AND user = ?",
      id,
      user,
    );
    return row && { collapsed: row.collapsed === 1 };
  }

  /** The songs and medleys of the list that still exist, in its stored order. */
  entries(id: string): ListEntry[] {
    // Songs and medleys share one sequence of positions, so the sorting applies to the union: a
    // song at 0, a medley at 1 and a song at 2 come out in that order. The literal 0 or 1 records
    // which table a row came from.
    return this.database
      .rows<IndexRow & { medley: number }>(
        `SELECT songs.id, name, updated, owner, 0 AS medley, position FROM list_items
           JOIN songs ON songs.id = item WHERE list = ?
         UNION ALL
         SELECT medleys.id, name, updated, owner, 1, position FROM list_items
           JOIN medleys ON medleys.id = item WHERE list = ?
         ORDER BY position`,
        id,
        id,
      )
      .map((row) => ({ ...indexEntry(row), isMedley: row.medley === 1 }));
  }

  /** The lengths of the names in all lists of a member, by list. */
  nameLengths(user: string): Map<string, number[]> {
    // An item is looked up among the songs first, then among the medleys; one found in neither
    // gives NULL and is dropped. Names of 5 and 8 characters arrive as the text `[5,8]`. A list
    // without existing items has no key in the map, so callers must expect undefined for it.
    const rows = this.database.rows<{ list: string; lengths: string }>(
      `SELECT list, json_group_array(length) AS lengths FROM (
         SELECT list_items.list, coalesce(
           (SELECT length(name) FROM songs WHERE id = item),
           (SELECT length(name) FROM medleys WHERE id = item)
         ) AS length
         FROM list_members JOIN list_items ON list_items.list = list_members.list
         WHERE user = ? ORDER BY position
       ) WHERE length IS NOT NULL GROUP BY list`,
      user,
    );
    return new Map(rows.map(({ list, lengths }) => [list, JSON.parse(lengths) as number[]]));
  }

  /** The ids of all entries, also of those that do not exist now. */
  itemIds(id: string): string[] {
    return this.database
      .rows<{ item: string }>("SELECT item FROM list_items WHERE list = ? ORDER BY position", id)
      .map(({ item }) => item);
  }

  withItem(item: string): string[] {
    return this.database
      .rows<{ list: string }>("SELECT list FROM list_items WHERE item = ?", item)
      .map(({ list }) => list);
  }

  insert(list: Pick<StoredList, "_id" | "ownerId" | "name">): void {
    // The sort method and the editable flag aren't given here, so a new list starts with the
    // table's defaults for them.
    this.database.run(
      "INSERT INTO lists (id, owner, name, created) VALUES (?, ?, ?, ?)",
      list._id,
      list.ownerId,
      list.name,
      this.database.clock.now(),
    );
    // Makes the owner a member, which `ofMember` relies on to find the list, and touches the new
    // list as well.
    this.addMember(list._id, list.ownerId);
  }

  update(id: string, changes: Partial<Pick<StoredList, "name" | "sortMethod" | "publiclyEditable">>): void {
    // Members missing from `changes` keep their stored values, so the id must belong to an
    // existing list.
    const { name, sortMethod, publiclyEditable } = { ...this.find(id)!, ...changes };
    this.database.run(
      "UPDATE lists SET name = ?, sort_method = ?, editable = ? WHERE id = ?",
      name,
      sortMethod,
      publiclyEditable ? 1 : 0,
      id,
    );
    this.database.touch("songLists", id);
  }

  remove(id: string): void {
    // Must come before the deletions: once the member rows are gone, nothing here tells who had
    // the list.
    for (const member of this.members(id)) this.database.touch("users", member);
    this.database.run("DELETE FROM list_items WHERE list = ?", id);
    this.database.run("DELETE FROM list_members WHERE list = ?", id);
    this.database.run("DELETE FROM lists WHERE id = ?", id);
    this.database.touch("songLists", id);
  }

  addMember(id: string, user: string): void {
    // Adding a member again leaves their row as it is, with its collapsed flag.
    this.database.run("INSERT OR IGNORE INTO list_members (list, user) VALUES (?, ?)", id, user);
    this.database.touch("songLists", id);
  }

  removeMember(id: string, user: string): void {
    this.database.run("DELETE FROM list_members WHERE list = ? AND user = ?", id, user);
    this.database.touch("songLists", id);
    // The user is touched separately, because `members` no longer gives them for this list.
    this.database.touch("users", user);
  }

  /** Takes a user who leaves out of all lists. */
  forgetMember(user: string): void {
    // `ofMember` has read all rows into an array before the first removal, so deleting while
    // looping skips none.
    for (const { _id } of this.ofMember(user)) this.removeMember(_id, user);
  }

  setCollapsed(id: string, user: string, collapsed: boolean): void {
    this.database.run(
      "UPDATE list_members SET collapsed = ? WHERE list = ? AND user = ?",
      collapsed ? 1 : 0,
      id,
      user,
    );
    this.database.touch("songLists", id);
  }

  /** Puts it at the end, once. */
  addItem(id: string, item: string): void {
    // The new position is one past the highest, so positions 0, 1 and 4 give 5. In an empty list
    // `max` is NULL and `coalesce` makes it 0. An item already in the list keeps its place.
    this.database.run(
      `INSERT OR IGNORE INTO list_items (list, item, position)
       VALUES (?, ?, (SELECT coalesce(max(position) + 1, 0) FROM list_items WHERE list = ?))`,
      id,
      item,
      id,
    );
    this.database.touch("songLists", id);
  }

  removeItem(id: string, item: string): void {
    // Leaves a gap in the positions, which does no harm since they serve for sorting and needn't
    // be consecutive.
    this.database.run("DELETE FROM list_items WHERE list = ? AND item = ?", id, item);
    this.database.touch("songLists", id);
  }

  setOrder(id: string, items: string[]): void {
    // The index becomes the position: `["b", "a"]` puts b at 0 and a at 1. These are updates, so
    // an id that isn't in the list adds nothing, and a listed item missing from `items` keeps its
    // old position.
    for (const [position, item] of items.entries())
      this.database.run("UPDATE list_items SET position = ? WHERE list = ? AND item = ?", position, id, item);
    this.database.touch("songLists", id);
  }
}

function storedList({ id, owner, name, sort_method, editable, created }: ListRow): StoredList {
  return {
    _id: id,
    ownerId: owner,
    name,
    sortMethod: sort_method,
    publiclyEditable: editable === 1,
    createdAt: new Date(created),
  };
}
