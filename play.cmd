@echo off
rem Builds Thornmaw for this machine and opens it. Arguments are handed to the game.
cd /d "%~dp0"
dotnet --list-sdks 2>nul | findstr /b /l "10." >nul
if errorlevel 1 (
  echo The .NET 10 SDK is missing. https://dotnet.microsoft.com/download tells how to install it.
  goto failed
)
set detail=quiet
if not exist src\Desktop\bin\Release\net10.0\Thornmaw.Desktop.exe (
  echo The first start builds the game: it fetches some 250 MB of libraries and compiles. That takes two to five minutes, once.
  set detail=minimal
)
dotnet msbuild src\Desktop -restore -p:Configuration=Release -nologo -v:%detail%
if not %errorlevel% == 0 goto failed
src\Desktop\bin\Release\net10.0\Thornmaw.Desktop.exe %*
if not %errorlevel% == 0 goto failed
exit /b 0

:failed
rem A window that was opened by a double click would close over the message.
pause
exit /b 1
