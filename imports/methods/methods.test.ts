/*
 * Checks the client's stubs against the methods registered on the server, which the bare import
 * loads. A misspelled or doubled method name fails here.
 */
import { expect, test } from "vitest";
import "../../server/methods";
import { methods } from "../../server/methods/method";
import * as accounts from "./accounts";
import * as admin from "./admin";
import * as general from "./general";
import * as lists from "./lists";
import * as medleys from "./medleys";
import * as nominations from "./nominations";
import * as references from "./references";
import * as songs from "./songs";
import * as user from "./user";

/**
 * A new file of stubs is checked once it is added here.
 */
const areas = { accounts, admin, general, lists, medleys, nominations, references, songs, user };

test("every stub calls a method that the server has", () => {
  const names = Object.values(areas).flatMap((area) => Object.values(area).map((stub) => stub.config.name));
  // The set drops repeats, so it is smaller when two stubs share a name.
  expect(new Set(names).size).toBe(names.length);
  // Comparing with an empty list makes a failure show the missing names.
  expect(names.filter((name) => !methods.has(name))).toEqual([]);
});
