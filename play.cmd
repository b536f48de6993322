@echo off
rem Builds Thornmaw for this machine and opens it. Arguments are handed to the game.
cd /d "%~dp0"
dotnet --list-sdks 2>nul | findstr /b /l "10." >nul
if errorlevel 1 (
  echo The .NET 10 SDK is missing. https://dotnet.microsoft.com/download tells how to install it.
  goto failed
)
if not exist src\Desktop\bin\Release\net10.0\Thornmaw.Desktop.exe echo Building the game. This takes a minute, the first time only.
dotnet build src\Desktop -c Release --nologo -v quiet -clp:ErrorsOnly
if not %errorlevel% == 0 goto failed
src\Desktop\bin\Release\net10.0\Thornmaw.Desktop.exe %*
if not %errorlevel% == 0 goto failed
exit /b 0

:failed
rem A window that was opened by a double click would close over the message.
pause
exit /b 1
