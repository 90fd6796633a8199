import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, type Json, parseBool } from '@/app/core/utils/json_value';
import { UserInfoModel } from '@/app/data/models/user_info_model';

export async function sendLoginCode(phone: string, signature: string, timestamp: number) {
  const signed = { phone, timestamp, signature };
  await DioHttp.post('auth/front/sendCode', { queryParameters: signed, data: signed });
}

export interface LoginMobileResult {
  token: string;
  user: UserInfoModel;
  newUser: boolean;
}

export const LoginMobileResult = {
  /** The user's fields are at the top level of the response, or in "user" or "userInfo". */
  fromJson(json: Json): LoginMobileResult {
    const merged = { ...json, ...asMap(json.user), ...asMap(json.userInfo) };
    return {
      token: String(json.token ?? json.accessToken ?? ''),
      user: UserInfoModel.fromJson(merged),
      newUser: parseBool(json.newUser ?? merged.newUser),
    };
  },
};

export async function loginByMobile(code: string, deviceId: string, deviceToken: string, phone: string) {
  const { data } = await DioHttp.post('auth/front/login/mobile', {
    data: { phone, captcha: code, deviceToken, deviceId, appCode: 1, platform: 1 },
  });
  return LoginMobileResult.fromJson(asMap(data));
}
