/*
 * Checks a request signed with the shared key, reads the nonce and return address from it, and
 * builds that address with the user's data, signed with the same key. The nonce goes back
 * unchanged, so the forum can match answer and request.
 */
import { createHmac } from "node:crypto";
import { MethodError } from "../../types/MethodError";
import type { StoredUser } from "../store/StoredUser";
import { sameText } from "./sameText";

/** Answers the forum's signed request to name the user: the address that signs the user in there. */
export function forumAnswer(key: string, sso: string, signature: string, user: StoredUser): string {
  const sign = (text: string) => createHmac("sha256", key).update(text).digest("hex");
  // Checked before anything is decoded. An empty key refuses every request, since anybody could
  // sign with it.
  if (!key || !sameText(sign(sso), signature)) throw invalid();
  const request = new URLSearchParams(Buffer.from(sso, "base64").toString());
  const nonce = request.get("nonce");
  const returnTo = request.get("return_sso_url");
  // Other schemes, such as javascript:, are refused.
  if (!nonce || !returnTo || !/^https?:\/\//i.test(returnTo)) throw invalid();

  const { firstName, lastName } = user.profile;
  const payload = Object.entries({
    nonce,
    email: user.emails[0]!.address,
    external_id: user._id,
    name: `${firstName} ${lastName}`.trim().replace(/[^A-Za-z0-9'. -]/g, ""),
    username: `${firstName}${lastName}`.replace(/[^A-Za-z0-9-]/g, "").slice(0, 20),
  })
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join("&");
  const answer = Buffer.from(payload).toString("base64");
  // The signature covers the base64 text before it is encoded for the address.
  return `${returnTo}?sso=${encodeURIComponent(answer)}&sig=${sign(answer)}`;
}

function invalid(): MethodError {
  return new MethodError("invalid-signature", "This sign-on request of the forum is not valid.");
}
