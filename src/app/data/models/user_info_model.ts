import { decodeJson, encodeJson, type Int64, isMap, type Json, JsonValue } from '@/app/core/utils/json_value';

const present = (json: Json, ...keys: string[]) => {
  const key = keys.find((name) => json[name] !== null && json[name] !== undefined);
  return key === undefined ? '' : String(json[key]);
};

const isPhone = (text: string) => /^\d{11}$/.test(text);

/** A resident: the signed-in one, and everybody else whom the server names. */
export class UserInfoModel {
  userId: Int64 = 0;
  nickName = '';
  avatar = '';
  phone = '';

  static fromJson(json: Json): UserInfoModel {
    const user = new UserInfoModel();
    user.userId = JsonValue.intValue(json.ownerId ?? json.userId);
    user.nickName = present(json, 'nickName', 'nickNameM', 'nikeName', 'phone');
    user.avatar = present(json, 'avatar');
    user.phone = present(json, 'phone', 'mobile', 'telephone', 'phonenumber');
    if (!user.phone) {
      const digits = user.nickName.replace(/\D/g, '');
      if (isPhone(digits)) user.phone = digits;
    }
    return user;
  }

  static fromJsonString(text: string): UserInfoModel {
    const json = decodeJson(text);
    return isMap(json) ? UserInfoModel.fromJson(json) : new UserInfoModel();
  }

  toJson() {
    return { ownerId: this.userId, nickName: this.nickName, avatar: this.avatar, phone: this.phone };
  }

  toJsonString() {
    return encodeJson(this.toJson());
  }

  /** The number that the resident proved to own, when it is one. */
  static authenticatedPhone(candidate: string, fallback: string): string {
    return isPhone(candidate.trim()) ? candidate.trim() : fallback.trim();
  }
}
